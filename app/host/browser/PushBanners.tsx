import mascot from '../../ui/pictures/mascot-head.svg'
import { TapGuard } from '../../ui/TapGuard'
import { useObservable } from '../../ui/useObservable'
import styles from './PushBanners.module.css'
import { closeBanner, pushBanners, tapPush } from './push'

const mostShown = 3

/** What has come while the app was not in front, over whatever the phone shows. */
export function PushBanners() {
  const banners = useObservable(pushBanners())
  return (
    <div className={styles.banners} role="status" aria-label="手机通知">
      {banners.slice(0, mostShown).map(({ key, title, text, payload }) => {
        const open = () => {
          closeBanner(key)
          return tapPush(payload, key)
        }
        return (
          <div key={key} className={styles.banner}>
            <TapGuard className={styles.open} onTap={open}>
              <img src={mascot} alt="" width={36} height={36} />
              <span>
                <b>{title}</b>
                <span>{text}</span>
              </span>
            </TapGuard>
            <TapGuard className={styles.close} aria-label="清除通知" onTap={() => closeBanner(key)}>
              ×
            </TapGuard>
          </div>
        )
      })}
    </div>
  )
}
