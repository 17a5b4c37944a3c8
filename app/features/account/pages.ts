import { isJsonObject, readJsonString } from '../../../shared/json'
import { definePage, type FeaturePages } from '../../core/router'
import { AccountSecurityPage } from './AccountSecurityPage'
import { AccountSecurityViewModel } from './AccountSecurityViewModel'
import { LoginPage } from './LoginPage'
import { LoginViewModel } from './LoginViewModel'
import { MatchWithFriendPage } from './MatchWithFriendPage'
import { MatchWithFriendViewModel } from './MatchWithFriendViewModel'
import { MatchWithMascotPage } from './MatchWithMascotPage'
import { MatchWithMascotViewModel } from './MatchWithMascotViewModel'
import { NewUserProfilePage } from './NewUserProfilePage'
import { PartnerInfoPage } from './PartnerInfoPage'
import { PartnerInfoViewModel } from './PartnerInfoViewModel'
import { PersonalInfoPage } from './PersonalInfoPage'
import { PersonalInfoViewModel } from './PersonalInfoViewModel'
import { ProfileFormViewModel } from './ProfileFormViewModel'
import { UnmatchPage } from './UnmatchPage'
import { UnmatchViewModel } from './UnmatchViewModel'
import { UnsubscribePage } from './UnsubscribePage'
import { UnsubscribeViewModel } from './UnsubscribeViewModel'

/** The name of the place that opened the page. */
const fromOf = (extra: unknown) => (isJsonObject(extra) ? readJsonString(extra, 'from') : '')

export const pages: FeaturePages = {
  '/login_page': definePage({ viewModel: () => new LoginViewModel(), view: LoginPage }),
  '/newUser': definePage({ viewModel: () => new ProfileFormViewModel(), view: NewUserProfilePage }),
  '/mine/userinfo': definePage({
    viewModel: () => new PersonalInfoViewModel(),
    view: PersonalInfoPage,
  }),
  '/mine/friendinfo': definePage({ viewModel: () => new PartnerInfoViewModel(), view: PartnerInfoPage }),
  '/mine/safe': definePage({ viewModel: () => new AccountSecurityViewModel(), view: AccountSecurityPage }),
  '/mine/unbind': definePage({ viewModel: () => new UnmatchViewModel(), view: UnmatchPage }),
  '/mine/unsubscribe': definePage({ viewModel: () => new UnsubscribeViewModel(), view: UnsubscribePage }),
  '/home/match_with_friend': definePage({
    viewModel: ({ extra }) => new MatchWithFriendViewModel(fromOf(extra)),
    view: MatchWithFriendPage,
  }),
  '/home/match_with_tm': definePage({
    viewModel: ({ extra }) => new MatchWithMascotViewModel(fromOf(extra)),
    view: MatchWithMascotPage,
  }),
}
