import { Fragment } from 'react'
import type { Observable } from '../../core/Observable'
import { classes } from '../../ui/classes'
import unchecked from '../../ui/icons/checkbox-off.svg'
import checked from '../../ui/icons/checkbox-on.svg'
import { TapGuard } from '../../ui/TapGuard'
import { useObservable } from '../../ui/useObservable'
import { type AgreementLink, openAgreement } from './agreements'
import styles from './ConsentLine.module.css'

interface Props {
  ticked: Observable<boolean>
  agreements: AgreementLink[]
  className?: string | undefined
}

/** The box to tick before a sign-in, with the agreements: "A", "A与B", "A、B与C". */
export function ConsentLine({ ticked, agreements, className }: Props) {
  const isTicked = useObservable(ticked)
  const toggle = () => {
    ticked.value = !isTicked
  }
  const joint = (index: number) => index > 0 && (index === agreements.length - 1 ? '与' : '、')
  return (
    <div className={classes(styles.line, className)}>
      <label>
        <input type="checkbox" checked={isTicked} onChange={toggle} />
        <img src={isTicked ? checked : unchecked} alt="" />
        阅读并同意
      </label>
      {agreements.map((agreement, index) => (
        <Fragment key={agreement.text}>
          {joint(index)}
          <TapGuard style={{ color: agreement.color }} onTap={() => openAgreement(agreement)}>
            {agreement.text}
          </TapGuard>
        </Fragment>
      ))}
    </div>
  )
}
