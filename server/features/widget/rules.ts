import { z } from 'zod'
import { AppWidgetType } from '../../../shared/records/widget'

const item = z.object({ amount_type_id: z.int('类目不正确').positive('类目不正确') })

/** What a widget of one of these types can show. Name and sum are the server's to tell. */
export const widgetOf = (family: AppWidgetType['family']) => {
  const types = AppWidgetType.members.filter((type) => type.family === family)
  return z
    .object({
      image: z.enum(
        types.map(({ image }) => image),
        '组件样式不正确',
      ),
      items: z.array(item, '请完善小组件信息').min(1, '请完善小组件信息'),
    })
    .transform(({ image, items }, context) => {
      const most = types.find((type) => type.image === image)?.slots ?? 0
      if (items.length > most) context.addIssue(`这个组件最多放${most}个类目`)
      return { image, categoryIds: items.map(({ amount_type_id }) => amount_type_id) }
    })
}
