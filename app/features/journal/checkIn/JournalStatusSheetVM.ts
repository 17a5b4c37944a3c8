import { JournalStatusListModel, type JournalStatusOptionModel } from '../../../../shared/records/journal'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { apiGet } from '../../../net/apiRequest'
import { showToast } from '../../../ui/toast'
import { userService } from '../../account/UserService'

export function statusImageForGender({ image_male, image_female }: JournalStatusOptionModel): string {
  return userService().getUserInfo()?.gender === 1 ? image_male : image_female
}

export class JournalStatusSheetVM extends BaseViewModel {
  readonly options = new Observable<JournalStatusOptionModel[]>([])

  override initViewModel(): void {
    this.watchObservables([this.options])
    void this.fetchJournalStatusOptions()
  }

  private async fetchJournalStatusOptions(): Promise<void> {
    const reply = await apiGet('/api/journal/status', JournalStatusListModel, undefined, { isAsked: true })
    this.options.value = reply.data?.list ?? []
    if (reply.isSuccess && this.options.value.length === 0) showToast('没有数据～')
  }
}
