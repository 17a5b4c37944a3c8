import { type AppWidgetModel, AppWidgetType, appWidgetTypeOf } from '../../../shared/records/widget'
import { PrimaryButton } from '../../ui/buttons'
import { classes } from '../../ui/classes'
import plus from '../../ui/icons/plus.svg'
import { LoadFailedNotice, PictureNotice } from '../../ui/PictureNotice'
import nothingThere from '../../ui/pictures/empty-state.svg'
import { TapGuard } from '../../ui/TapGuard'
import { TitledPageScaffold } from '../../ui/TitledPageScaffold'
import { SwipedPages, TabBar } from '../../ui/tabs'
import { useObservable } from '../../ui/useObservable'
import { AssetIconButton } from '../../ui/widgets/AssetIconButton'
import { runWhenMatched } from '../match/openPartnerMatch'
import styles from './MyAppWidgetsPage.module.css'
import { type AppWidgetTab, appWidgetTabs, type MyAppWidgetsVM } from './MyAppWidgetsVM'

export function MyAppWidgetsPage({ viewModel }: { viewModel: MyAppWidgetsVM }) {
  const chosen = useObservable(viewModel.tab)
  const choose = (tab: AppWidgetTab) => {
    viewModel.tab.value = tab
  }
  const tutorial = (
    <TapGuard className={styles.tutorial} onTap={() => runWhenMatched(() => viewModel.showTutorial())}>
      教程
    </TapGuard>
  )
  return (
    <TitledPageScaffold title="小组件" actions={tutorial}>
      <div className={styles.page}>
        <TabBar
          tabs={appWidgetTabs.map(({ label }) => label)}
          chosen={chosen.label}
          onChoose={(label) => choose(appWidgetTabs.find((tab) => tab.label === label) ?? chosen)}
        />
        <SwipedPages tabs={appWidgetTabs} chosen={chosen} onChoose={choose}>
          {(tab) => <WidgetList tab={tab} viewModel={viewModel} />}
        </SwipedPages>
      </div>
    </TitledPageScaffold>
  )
}

function WidgetList({ tab, viewModel }: { tab: AppWidgetTab; viewModel: MyAppWidgetsVM }) {
  useObservable(viewModel.widgets)
  const loadState = useObservable(viewModel.loadState)
  const widgets = viewModel.widgetsOf(tab)
  if (loadState === 'loading') return null
  if (loadState === 'error') return <LoadFailedNotice onRetry={() => viewModel.load()} />
  if (widgets.length === 0) {
    const text = (
      <>
        暂无已编辑小组件
        <br />
        快去自定义小组件吧~
      </>
    )
    return (
      <PictureNotice picture={nothingThere} text={text}>
        <PrimaryButton onTap={() => viewModel.openGallery()}>添加小组件</PrimaryButton>
      </PictureNotice>
    )
  }
  return (
    <ul className={styles.list}>
      {widgets.map((widget) => (
        <WidgetCard key={widget.id} widget={widget} viewModel={viewModel} />
      ))}
    </ul>
  )
}

function WidgetCard({ widget, viewModel }: { widget: AppWidgetModel; viewModel: MyAppWidgetsVM }) {
  const type = appWidgetTypeOf(widget)
  const icons = Array.from({ length: type.slots }, (_, index) => widget.items?.[index]?.amount_type_icon)
  return (
    <li className={classes(styles.card, type === AppWidgetType.mid && styles.mid)}>
      <TapGuard
        className={styles.open}
        aria-label={`编辑 ${widget.name}`}
        onTap={() => runWhenMatched(() => viewModel.openAppWidgetEditor(widget))}
      >
        <span className={styles.icons}>
          {icons.map((icon, index) => (
            <AssetIconButton
              // biome-ignore lint/suspicious/noArrayIndexKey: a place is its number
              key={index}
              source={icon ?? plus}
              size={icon ? 28 : 14}
              padding={icon ? 6 : 13}
              color="var(--yellow-pale)"
            />
          ))}
        </span>
        <span className="medium14_333333">{widget.name}</span>
      </TapGuard>
      <TapGuard className={styles.install} onTap={() => viewModel.installAppWidget(widget)}>
        去安装
      </TapGuard>
    </li>
  )
}
