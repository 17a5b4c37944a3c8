import { classes } from '../../../ui/classes'
import addIcon from '../../../ui/icons/plus.svg'
import removeIcon from '../../../ui/icons/remove-badge.svg'
import { ConfirmSheet } from '../../../ui/sheets/ConfirmSheet'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import styles from './ImageRemarkPage.module.css'
import type { ImageRemarkViewModel } from './ImageRemarkViewModel'

/** The pictures of a bill, over the editor. */
export function ImageRemarkPage({ viewModel }: { viewModel: ImageRemarkViewModel }) {
  const images = useObservable(viewModel.images)
  const isShown = useObservable(viewModel.shown)
  const dismiss = () => viewModel.dismiss()
  return (
    <main className={styles.page} aria-label="图片备注">
      <button type="button" className={styles.backdrop} aria-label="关闭" onClick={dismiss} />
      <ConfirmSheet
        title={<span className="medium17_333333">图片备注</span>}
        className={classes(styles.panel, !isShown && styles.away)}
        leading={<span />}
        onCancel={dismiss}
        onConfirm={() => viewModel.confirm()}
      >
        <div className={styles.images}>
          {images.map((image, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the same photo may stand there twice
            <div key={index} className={styles.cell}>
              <button
                type="button"
                aria-label={`照片 ${index + 1}`}
                data-photo-tag={index}
                style={{ backgroundImage: `url(${JSON.stringify(image.source)})` }}
                onClick={() => viewModel.openPreview(index)}
              />
              <button
                type="button"
                className={styles.remove}
                aria-label={`移除照片 ${index + 1}`}
                onClick={() => viewModel.removeRemarkImage(image)}
              >
                <img src={removeIcon} alt="" width={20} height={20} />
              </button>
            </div>
          ))}
          {viewModel.hasRoom && (
            <TapGuard className={styles.add} aria-label="添加照片" onTap={() => viewModel.pickRemarkImages()}>
              <img src={addIcon} alt="" width={28} height={28} />
            </TapGuard>
          )}
        </div>
      </ConfirmSheet>
    </main>
  )
}
