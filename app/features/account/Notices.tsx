import styles from './Notices.module.css'

/** What has to be read before a step that can't be taken back. */
export function Notices({ intro, notices }: { intro: string; notices: readonly string[] }) {
  return (
    <>
      <h2 className={styles.intro}>{intro}</h2>
      <div className={styles.notices}>
        {notices.map((notice) => (
          <p key={notice}>{notice}</p>
        ))}
      </div>
    </>
  )
}
