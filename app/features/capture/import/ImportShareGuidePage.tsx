import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import styles from './ImportShareGuidePage.module.css'
import { AppChoicePicture, OpenedFilePicture, SentFilePicture } from './shareGuidePictures'

const guides = [
  { app: '微信', color: '#68bf4d' },
  { app: 'QQ', color: '#5ea1f6' },
]

/** How a file comes here from a chat. */
export function ImportShareGuidePage() {
  return (
    <LoadStatePageScaffold title="分享导入教程" background="var(--page)">
      <div className={styles.body}>
        {guides.map(({ app, color }) => (
          <section key={app}>
            <h2 className="medium15_333333">从{app}分享导入</h2>
            <ol>
              <li className="medium15_333333">
                1、将导出的账单excel或csv文件，发送至{app}聊天内
                <SentFilePicture color={color} />
              </li>
              <li className="medium15_333333">
                2、打开文件，点击“用其他应用打开”
                <OpenedFilePicture color={color} />
              </li>
              <li className="medium15_333333">
                3、选择“啾朵口袋”打开即可
                <AppChoicePicture color={color} />
              </li>
            </ol>
          </section>
        ))}
      </div>
    </LoadStatePageScaffold>
  )
}
