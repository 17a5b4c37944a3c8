import { jsonMapOf, readJsonBool, readJsonString } from '../../../shared/json'
import { BaseViewModel } from '../../core/BaseViewModel'
import { definePage, type FeaturePages } from '../../core/router'
import { MXAuthInfo } from '../account/MXAuthInfo'
import { AccountChoicePage } from './AccountChoicePage'
import { AccountChoiceViewModel } from './AccountChoiceViewModel'
import { AgreementPage, AgreementViewModel } from './AgreementPage'
import { CodeInputPage } from './CodeInputPage'
import { CodeInputViewModel } from './CodeInputViewModel'
import { ContactPage } from './ContactPage'
import { LoginMainPage } from './LoginMainPage'
import { LoginMainViewModel } from './LoginMainViewModel'
import { LoginPage } from './LoginPage'
import { LoginViewModel } from './LoginViewModel'
import { PhoneInputPage } from './PhoneInputPage'
import { PhoneInputViewModel } from './PhoneInputViewModel'

const textOf = (extra: unknown) => (typeof extra === 'string' ? extra : '')

export const pages: FeaturePages = {
  '/login_page': definePage({ viewModel: () => new LoginViewModel(), view: LoginPage }),
  '/contact_customer': definePage({ viewModel: () => new BaseViewModel(), view: ContactPage }),
  '/mxlogin': definePage({ viewModel: () => new LoginMainViewModel(), view: LoginMainPage }),
  '/mxlogin/phoneinput': definePage({
    viewModel: () => new PhoneInputViewModel('login'),
    view: PhoneInputPage,
  }),
  /** Takes the digits. */
  '/mxlogin/codeinput': definePage({
    viewModel: ({ extra }) => new CodeInputViewModel('login', textOf(extra)),
    view: CodeInputPage,
  }),
  /** Takes the number that is bound so far, also as {phone, canPop}. Gives true once another is bound. */
  '/mxlogin/bindphone': definePage({
    viewModel({ extra }) {
      const given = typeof extra === 'string' ? { phone: extra } : jsonMapOf(extra)
      return new PhoneInputViewModel('bind', readJsonString(given, 'phone'), readJsonBool(given, 'canPop'))
    },
    view: PhoneInputPage,
  }),
  /** Takes the digits. */
  '/mxlogin/bindcode': definePage({
    viewModel: ({ extra }) => new CodeInputViewModel('bind', textOf(extra)),
    view: CodeInputPage,
  }),
  /** Takes {list, phone}. */
  '/mxlogin/account': definePage({
    viewModel({ extra }) {
      const { list, phone } = jsonMapOf(extra)
      const accounts = Array.isArray(list) ? list.filter((one) => one instanceof MXAuthInfo) : []
      return new AccountChoiceViewModel(accounts, textOf(phone))
    },
    view: AccountChoicePage,
  }),
  /** Takes {title, page}. */
  '/mxlogin/privacyweb': definePage({
    viewModel: ({ extra }) =>
      new AgreementViewModel(
        readJsonString(jsonMapOf(extra), 'title'),
        readJsonString(jsonMapOf(extra), 'page'),
      ),
    view: AgreementPage,
  }),
}
