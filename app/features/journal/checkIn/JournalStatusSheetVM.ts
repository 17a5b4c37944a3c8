import { JournalStatusListModel, type JournalStatusOptionModel } from '../../../../shared/records/journal'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { apiGet } from '../../../net/apiRequest'
import { showToast } from '../../../ui/toast'
import { userService } from '../../account/UserService'
import { BookFollower } from '../../book/BookFollower'

export function statusImageForGender({ image_male, image_female }: JournalStatusOptionModel): string {
  return userService().getUserInfo()?.gender === 1 ? image_male : image_female
}

export class JournalStatusSheetVM extends BaseViewModel {
  readonly options = new Observable<JournalStatusOptionModel[]>([])
  private readonly choice = new BookFollower<{ list: JournalStatusOptionModel[] }>({
    ask: (options) => apiGet('/api/journal/status', JournalStatusListModel, undefined, options),
    show: ({ list }) => {
      this.options.value = list
      if (list.length === 0) showToast('没有数据～')
    },
    forget: null,
    concerns: () => false,
    followsBills: false,
  })
  readonly loadState = this.choice.loadState

  override initViewModel(): void {
    this.watchObservables([this.options, this.loadState])
    this.keep(this.choice.follow())
  }

  load(): Promise<boolean> {
    return this.choice.load({ isAsked: true })
  }
}
