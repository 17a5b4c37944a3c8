import { formatDate } from '../../../../shared/dates'
import { AppWidgetType, appWidgetTypeOf } from '../../../../shared/records/widget'
import { TapGuard } from '../../../ui/TapGuard'
import { useLongPress } from '../../../ui/useLongPress'
import { AppWidgetCard } from '../../../ui/widgets/AppWidgetCard'
import { AssetIconButton } from '../../../ui/widgets/AssetIconButton'
import { openApp } from '../links'
import styles from './HomeScreenWidget.module.css'
import type { PlacedWidget, WidgetSize } from './placedWidgets'
import type { WidgetContent } from './useAppWidgets'

interface Props {
  widget: PlacedWidget
  content: WidgetContent | null
}

/** The size is the widget's own, whatever it was chosen to show. */
function typeFor(size: WidgetSize, chosen: AppWidgetType): AppWidgetType {
  if (size === 'middle') return AppWidgetType.mid
  return chosen === AppWidgetType.mid ? AppWidgetType.small2 : chosen
}

/** A tap on a category begins a bill, one beside them opens the app. Held, it asks what it shall show. */
export function HomeScreenWidget({ widget: { widgetId, size, id }, content }: Props) {
  const chosen = content?.widgets.find((one) => one.id === id)
  const isTodays = content?.day === formatDate(new Date())
  const choose = () => void openApp(`fenmo://appwidget?${new URLSearchParams({ widgetId, size })}`)
  const hold = useLongPress(choose)
  const type = typeFor(size, chosen ? appWidgetTypeOf(chosen) : AppWidgetType.small1)
  const begin = (typeId: number, typeName: string) => {
    const flowType = content?.flowTypes.get(typeId) ?? ''
    openApp(`fenmo://appwidget?${new URLSearchParams({ typeId: String(typeId), typeName, flowType })}`)
  }
  return (
    <section className={styles.widget} aria-label={`小组件 ${chosen?.name ?? '未设置'}`} {...hold}>
      <AppWidgetCard
        type={type}
        amount={chosen && isTodays ? `${content.currency}${(chosen.expense_today / 100).toFixed(2)}` : '--'}
      >
        {chosen?.items?.slice(0, type.slots).map((item, index) => (
          <AssetIconButton
            // biome-ignore lint/suspicious/noArrayIndexKey: a category may stand on it twice
            key={index}
            source={item.amount_type_icon}
            size={32}
            padding={8}
            color={type === AppWidgetType.mid ? 'var(--yellow-pale)' : 'var(--yellow)'}
            label={`记一笔 ${item.amount_type_name}`}
            onTap={() => begin(item.amount_type_id, item.amount_type_name)}
          />
        ))}
        {!chosen && <span className={styles.hint}>{id === 0 || content ? '选择组件' : '打开应用'}</span>}
      </AppWidgetCard>
      <TapGuard
        className={styles.open}
        aria-label={chosen ? '打开啾朵口袋' : '选择组件'}
        onTap={() => (chosen ? openApp() : choose())}
      />
    </section>
  )
}
