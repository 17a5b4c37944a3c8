import { manifestValue } from '../../core/manifest'
import { pause } from '../../core/pause'
import { PrimaryButton, SecondaryButton } from '../../ui/buttons'
import { dismissOverlay, isOverlayShowing, showOverlay } from '../../ui/overlay'
import { TapGuard } from '../../ui/TapGuard'
import { type AgreementType, openAgreementPage } from './agreements'
import { consentPoints } from './consentText'
import styles from './PrivacyConsentPrompt.module.css'

interface Props {
  openAgreement(type: AgreementType): void
  answer(agreed: boolean): void
}

/** The summary of the privacy terms with the question whether one agrees. */
export function PrivacyConsentPrompt({ openAgreement, answer }: Props) {
  const link = (type: AgreementType, text: string) => (
    <TapGuard className={styles.link} onTap={() => openAgreement(type)}>
      {text}
    </TapGuard>
  )
  return (
    <section className={styles.card} aria-label="隐私政策">
      <h2 className="medium17_333333">隐私政策</h2>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: a keyboard must be able to scroll the text */}
      <div className={styles.text} tabIndex={0}>
        <p>
          你可以阅读以下所有{link('user', '《用户协议》')}、{link('privacy', '《隐私政策》')}
          以便了解详细情况，以及对信息的保护措施。我们依据最新的法律，向您说明应用的隐私政策，特向您推送本提示。请您阅读并充分理解相关条款。
        </p>
        {consentPoints(manifestValue('contact/mail')).map((point) => (
          <p key={point}>{point}</p>
        ))}
      </div>
      <div className={styles.buttons}>
        <PrimaryButton className={styles.agree} onTap={() => answer(true)}>
          同意
        </PrimaryButton>
        <SecondaryButton className={styles.disagree} onTap={() => answer(false)}>
          不同意
        </SecondaryButton>
      </div>
    </section>
  )
}

const startTag = 'privacy_dialog'
const loginTag = 'mainPrivacy'

/** At the first start: an agreement page opened from it lies above it, and it is still there afterwards. */
export async function showPrivacyDialog(): Promise<boolean> {
  const prompt = (
    <PrivacyConsentPrompt
      openAgreement={openAgreementPage}
      answer={(agreed) => dismissOverlay(startTag, agreed)}
    />
  )
  const options = { tag: startTag, maskDismiss: false, backDismiss: false, belowNewPages: true }
  return (await showOverlay<boolean>(prompt, options)) === true
}

export const isPrivacyDialogShowing = () => isOverlayShowing(startTag)

export type PrivacyDialogResult = 'agree' | 'disAgree'

/** Before a sign-in with the box unticked. Opening an agreement counts as a refusal. */
export async function askPrivacyConsent(): Promise<PrivacyDialogResult> {
  const prompt = (
    <PrivacyConsentPrompt
      openAgreement={(type) => {
        dismissOverlay(loginTag, false)
        openAgreementPage(type)
      }}
      answer={(agreed) => dismissOverlay(loginTag, agreed)}
    />
  )
  const agreed = await showOverlay<boolean>(prompt, { tag: loginTag })
  // What follows begins when the prompt has gone.
  await pause(100)
  return agreed ? 'agree' : 'disAgree'
}
