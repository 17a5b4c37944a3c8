import { classes } from '../../ui/classes'
import { RoundedImage } from '../../ui/pictures'
import { TapGuard } from '../../ui/TapGuard'
import styles from './WishCoverPickerPage.module.css'
import type { WishCoverPickerViewModel } from './WishCoverPickerViewModel'

export function WishCoverPickerPage({ viewModel }: { viewModel: WishCoverPickerViewModel }) {
  const { covers, selectIndex } = viewModel
  return (
    <main className={styles.page} aria-label="选择封面">
      <button type="button" className={styles.mask} aria-label="关闭" onClick={() => viewModel.close()} />
      <section className={styles.panel}>
        <header>
          <h1 className="medium14_333333">选择封面</h1>
          <TapGuard className={styles.upload} onTap={() => viewModel.uploadOwnCover()}>
            上传图片
          </TapGuard>
        </header>
        <div className={styles.covers}>
          {covers.map(({ url }, index) => (
            <TapGuard
              key={url}
              className={classes(styles.cover, index === selectIndex && styles.chosen)}
              onTap={() => viewModel.close(url ?? '')}
              aria-label={`封面${index + 1}`}
              aria-pressed={index === selectIndex}
            >
              <RoundedImage
                source={url}
                width={index === selectIndex ? 337 : 343}
                height={index === selectIndex ? 163 : 169}
                radius={8}
              />
            </TapGuard>
          ))}
        </div>
      </section>
    </main>
  )
}
