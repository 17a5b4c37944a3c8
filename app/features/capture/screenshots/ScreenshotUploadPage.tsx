import { PrimaryButton, ShadowCard } from '../../../ui/buttons'
import addIcon from '../../../ui/icons/plus.svg'
import removeIcon from '../../../ui/icons/remove-badge.svg'
import { LoadingRing } from '../../../ui/LoadingRing'
import { RoundedImage } from '../../../ui/pictures'
import scan from '../../../ui/pictures/scan-bills.svg'
import { screenWidth } from '../../../ui/screen'
import { TapGuard } from '../../../ui/TapGuard'
import { TitledPageScaffold } from '../../../ui/TitledPageScaffold'
import { useObservable } from '../../../ui/useObservable'
import { type MultipleBillViewModel, mostScreenshots } from './MultipleBillViewModel'
import { ScreenshotTutorialCard } from './ScreenshotTutorialCard'
import styles from './ScreenshotUploadPage.module.css'

/** Collects screenshots of payment lists, and explains how to make them. */
export function ScreenshotUploadPage({ viewModel }: { viewModel: MultipleBillViewModel }) {
  const urls = useObservable(viewModel.uploadedImageUrls)
  const pick = () => viewModel.pickAndUploadBillScreenshots()
  return (
    <TitledPageScaffold title="懒人记账" onBack={() => viewModel.confirmLeaveUploadPage()}>
      <ShadowCard className={styles.upload}>
        <h2 className="medium15_333333">上传账单截图，AI一键识别记账</h2>
        {urls.length > 0 ? (
          <Screenshots viewModel={viewModel} urls={urls} />
        ) : (
          <TapGuard className={`${styles.first} regular13_666666`} onTap={pick}>
            <img src={scan} alt="" width={72} height={72} />
            点击上传图片
          </TapGuard>
        )}
        <p className="regular13_999999">支持：支付宝/微信/各大银行APP的账单列表页</p>
        {urls.length > 0 ? (
          <PrimaryButton
            key="start"
            className={styles.start}
            onTap={() => viewModel.startScreenshotRecognition()}
          >
            开始识别
          </PrimaryButton>
        ) : (
          <PrimaryButton key="pick" onTap={pick}>
            上传截图
          </PrimaryButton>
        )}
        <hr />
        <div className={`${styles.about} regular13_999999`}>
          <h3 className="medium13_666666">关于懒人记账</h3>
          <p>1.支持上传1-5张截图进行识别账单，单张图片需小于10MB。</p>
          <p>2.截图时请确保内容按照教程要求。</p>
          <p>3.若遇到识别失败可尝试重新上传，亦可联系客服协助解决。</p>
        </div>
      </ShadowCard>
      <div className={styles.tutorial}>
        <h2 className="medium15_333333">懒人记账教程</h2>
        <TapGuard className="regular13_666666" onTap={() => viewModel.playTutorialVideo()}>
          视频教程
        </TapGuard>
      </div>
      <ScreenshotTutorialCard onChoose={(index, name) => viewModel.chooseWay(index, name)} />
    </TitledPageScaffold>
  )
}

function Screenshots({ viewModel, urls }: { viewModel: MultipleBillViewModel; urls: readonly string[] }) {
  const side = (screenWidth() - 120) / 3
  return (
    <>
      <div className={styles.grid}>
        {urls.map((url, index) => (
          <div key={url} className={styles.tile} style={{ width: side, height: side }}>
            <RoundedImage source={url} width={side} radius={8} placeholder={<LoadingRing />} />
            <TapGuard
              className={styles.remove}
              aria-label={`移除截图 ${index + 1}`}
              onTap={() => viewModel.removeScreenshot(url)}
            >
              <img src={removeIcon} alt="" width={20} height={20} />
            </TapGuard>
          </div>
        ))}
        <TapGuard
          className={styles.add}
          style={{ width: side, height: side }}
          aria-label="添加截图"
          onTap={() => viewModel.pickAndUploadBillScreenshots()}
        >
          <img src={addIcon} alt="" width={28} height={28} />
        </TapGuard>
      </div>
      <p className="regular13_666666">
        已上传{urls.length}/{mostScreenshots}
      </p>
    </>
  )
}
