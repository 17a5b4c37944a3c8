import { isJsonObject, readJsonString } from '../../../shared/json'
import { definePage, type FeaturePages } from '../../core/router'
import { LoginPage } from './LoginPage'
import { LoginViewModel } from './LoginViewModel'
import { MatchWithFriendPage } from './MatchWithFriendPage'
import { MatchWithFriendViewModel } from './MatchWithFriendViewModel'
import { NewUserProfilePage } from './NewUserProfilePage'
import { ProfileFormViewModel } from './ProfileFormViewModel'

export const pages: FeaturePages = {
  '/login_page': definePage({ viewModel: () => new LoginViewModel(), view: LoginPage }),
  '/newUser': definePage({ viewModel: () => new ProfileFormViewModel(), view: NewUserProfilePage }),
  '/home/match_with_friend': definePage({
    viewModel: ({ extra }) =>
      new MatchWithFriendViewModel(isJsonObject(extra) ? readJsonString(extra, 'from') : ''),
    view: MatchWithFriendPage,
  }),
}
