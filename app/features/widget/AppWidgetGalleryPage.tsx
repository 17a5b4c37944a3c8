import { AppWidgetType } from '../../../shared/records/widget'
import { trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { appRouter } from '../../core/router'
import mine from '../../ui/icons/widget.svg'
import drinks from '../../ui/pictures/sample-drinks.svg'
import food from '../../ui/pictures/sample-food.svg'
import shopping from '../../ui/pictures/sample-shopping.svg'
import transport from '../../ui/pictures/sample-transport.svg'
import { TapGuard } from '../../ui/TapGuard'
import { TitledPageScaffold } from '../../ui/TitledPageScaffold'
import { runWhenMatched } from '../match/openPartnerMatch'
import styles from './AppWidgetGalleryPage.module.css'
import { AppWidgetTemplatePreview } from './AppWidgetTemplatePreview'

export class AppWidgetGalleryVM extends BaseViewModel {
  /** `showMine` offers the way to the person's own ones. */
  constructor(readonly showMine: boolean) {
    super()
  }

  override initViewModel(): void {
    trackEvent('widget_detail_show')
  }

  openMine(): void {
    void appRouter().push('/mine/appwidget/me')
  }

  create(type: AppWidgetType): void {
    void appRouter().push('/mine/appwidget/edit', { type })
  }
}

const samples = [drinks, food, shopping, transport]

/** The widgets that there are. A tap on one begins the person's own. */
export function AppWidgetGalleryPage({ viewModel }: { viewModel: AppWidgetGalleryVM }) {
  const pill = (
    <TapGuard className={styles.mine} onTap={() => runWhenMatched(() => viewModel.openMine())}>
      <img src={mine} alt="" width={20} height={20} />
      我的
    </TapGuard>
  )
  return (
    <TitledPageScaffold title="小组件" actions={viewModel.showMine && pill}>
      <div className={styles.gallery}>
        {AppWidgetType.members.map((type) => (
          <TapGuard
            key={type.name}
            className={styles.template}
            onTap={() => runWhenMatched(() => viewModel.create(type))}
          >
            <AppWidgetTemplatePreview type={type} icons={samples} />
            <span className="regular13_666666">{type.label}</span>
          </TapGuard>
        ))}
      </div>
    </TitledPageScaffold>
  )
}
