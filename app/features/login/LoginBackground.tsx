import background from '../../ui/pictures/login-background.svg'
import wordMark from '../../ui/pictures/word-mark.svg'
import styles from './LoginBackground.module.css'

export function LoginBackground() {
  return <img src={background} alt="" className={styles.background} />
}

export function LoginHeader() {
  return (
    <header className={styles.header}>
      <img src={wordMark} alt="啾朵口袋" height={40} />
      <p className="regular14_666666">两个人，一本账</p>
    </header>
  )
}
