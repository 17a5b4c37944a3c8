import type { AppWidgetType } from '../../../shared/records/widget'
import { commonStore } from '../../core/stores'
import { AppWidgetCard } from '../../ui/widgets/AppWidgetCard'
import { AssetIconButton } from '../../ui/widgets/AssetIconButton'

interface Props {
  type: AppWidgetType
  /** The pictures of the categories; an empty text for a place without one. */
  icons: readonly string[]
}

/** What a widget will look like. The sum is a sample. */
export function AppWidgetTemplatePreview({ type, icons }: Props) {
  const shown = Array.from({ length: type.slots }, (_, index) => icons[index] ?? '')
  return (
    <AppWidgetCard type={type} amount={`${commonStore().currencySymbol}10230.00`}>
      {shown.map((icon, index) => (
        <AssetIconButton
          // biome-ignore lint/suspicious/noArrayIndexKey: a place is its number
          key={index}
          source={icon}
          size={32}
          padding={8}
          color={type.family === 'middle' ? 'var(--yellow-pale)' : 'var(--yellow)'}
        />
      ))}
    </AppWidgetCard>
  )
}
