import { trackEvent } from '../../core/analytics'
import { appRouter } from '../../core/router'
import { ProfileForm } from './ProfileForm'

/** The form on a page of its own. */
export class ProfileFormViewModel extends ProfileForm {
  override initViewModel(): void {
    super.initViewModel()
    trackEvent('register_data_show')
  }

  async submitNewUserProfile(): Promise<void> {
    if (await this.saveProfile()) await appRouter().go('/home')
  }
}
