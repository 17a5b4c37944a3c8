import { generateCompactUuid } from '../../../shared/records/message'
import { appEventBus } from '../../core/AppEventBus'
import type { Source } from '../../core/Observable'
import { commonStore } from '../../core/stores'
import { ChangeCurrencyEvent } from './events'

/** Its symbol, for sheets that lie open while the partner chooses another one. */
export const bookCurrency: Source<string> = {
  getSnapshot: () => commonStore().currencySymbol,
  subscribe: (onChange) =>
    appEventBus().subscribeEvent(ChangeCurrencyEvent, onChange, `bookCurrency${generateCompactUuid()}`),
}
