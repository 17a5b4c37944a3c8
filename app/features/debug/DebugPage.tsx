import { manifestValue } from '../../core/manifest'
import { appRouter } from '../../core/router'
import { classes } from '../../ui/classes'
import { LoadStatePageScaffold } from '../../ui/LoadStatePageScaffold'
import { TapGuard } from '../../ui/TapGuard'
import styles from './DebugPage.module.css'
import { debugEntries, entryBeforePhotos } from './debugEntries'
import { samplePhotos } from './samples'

export function DebugPage() {
  const [api, rtl, biz] = ['api/url', 'rtl/url', 'biz'].map(manifestValue)
  return (
    <LoadStatePageScaffold title="调试页面">
      <div className={styles.body}>
        <p className={styles.address}>{`api:${api}---rtl:${rtl}---biz:${biz}`}</p>
        <ul className={styles.entries}>
          {debugEntries.map(([label, run], index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes, and some labels stand in it twice
            <li key={index} className={classes(label === '抓包设置' && styles.apart)}>
              <TapGuard onTap={() => void run()}>{label}</TapGuard>
              {label === entryBeforePhotos && <PhotoStrip />}
            </li>
          ))}
        </ul>
      </div>
    </LoadStatePageScaffold>
  )
}

function PhotoStrip() {
  return (
    <div className={styles.photos}>
      {samplePhotos.map(({ source, tag }, index) => (
        <TapGuard
          key={tag}
          aria-label={`图片${index + 1}`}
          onTap={() => void appRouter().push('/photo_preview', { list: samplePhotos, initIndex: index })}
        >
          <img src={source} alt="" width={80} height={50} />
        </TapGuard>
      ))}
    </div>
  )
}
