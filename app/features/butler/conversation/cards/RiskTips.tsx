import { isJsonObject, readJsonString } from '../../../../../shared/json'
import { packageText } from '../../../../core/texts/packageTexts'
import { classes } from '../../../../ui/classes'
import { TapGuard } from '../../../../ui/TapGuard'
import type { ImMessage } from '../../../chat/imTypes'
import { reportChat } from '../reportChat'
import styles from './RiskTips.module.css'

/** Below a message that the rules of the chat have marked. */
export function RiskTips({ message: { body, sentByMe } }: { message: ImMessage }) {
  const rule = body.extension?.riskModel
  if (!isJsonObject(rule)) return null
  const tip = readJsonString(rule, sentByMe ? 'senderTips' : 'receiverTips')
  return (
    <div className={classes(styles.tips, sentByMe && styles.own)} role="note">
      {tip && <p>{tip}</p>}
      {sentByMe ? (
        <p>{packageText('mx_im', 'imBanAccountTips')}</p>
      ) : (
        <p>
          {packageText('mx_im', 'imBannedWordPrefix')}{' '}
          <TapGuard onTap={reportChat}>{packageText('mx_im', 'reportNow')}</TapGuard>
        </p>
      )}
    </div>
  )
}
