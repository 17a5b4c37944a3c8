import { definePage, type FeaturePages } from '../../core/router'
import { AccountSecurityPage } from './AccountSecurityPage'
import { AccountSecurityViewModel } from './AccountSecurityViewModel'
import { NewUserProfilePage } from './NewUserProfilePage'
import { PartnerInfoPage } from './PartnerInfoPage'
import { PartnerInfoViewModel } from './PartnerInfoViewModel'
import { PersonalInfoPage } from './PersonalInfoPage'
import { PersonalInfoViewModel } from './PersonalInfoViewModel'
import { ProfileCompletionPage } from './ProfileCompletionPage'
import { ProfileFormViewModel } from './ProfileFormViewModel'
import { UnsubscribePage } from './UnsubscribePage'
import { UnsubscribeViewModel } from './UnsubscribeViewModel'

export const pages: FeaturePages = {
  '/newUser': definePage({ viewModel: () => new ProfileFormViewModel(), view: NewUserProfilePage }),
  '/user_complete': definePage({ viewModel: () => new ProfileFormViewModel(), view: ProfileCompletionPage }),
  '/mine/userinfo': definePage({
    viewModel: () => new PersonalInfoViewModel(),
    view: PersonalInfoPage,
  }),
  '/mine/friendinfo': definePage({ viewModel: () => new PartnerInfoViewModel(), view: PartnerInfoPage }),
  '/mine/safe': definePage({ viewModel: () => new AccountSecurityViewModel(), view: AccountSecurityPage }),
  '/mine/unsubscribe': definePage({ viewModel: () => new UnsubscribeViewModel(), view: UnsubscribePage }),
}
