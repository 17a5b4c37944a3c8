import { renderSVG } from 'uqr'
import { manifestValue } from '../core/manifest'
import styles from './PosterFooter.module.css'
import logo from './pictures/mascot-head.svg'
import wordMark from './pictures/word-mark.svg'

/** At the end of a picture that people share: where it comes from. */
export function PosterFooter({ slogan }: { slogan: string }) {
  const code = renderSVG(manifestValue('web/url'), { border: 1 })
  return (
    <footer className={styles.footer}>
      <img src={logo} alt="" width={40} height={40} />
      <div>
        <img src={wordMark} alt="啾朵口袋" width={77} height={18} />
        <p className="regular11_666666">{slogan}</p>
      </div>
      <img src={`data:image/svg+xml,${encodeURIComponent(code)}`} alt="二维码" width={40} height={40} />
    </footer>
  )
}
