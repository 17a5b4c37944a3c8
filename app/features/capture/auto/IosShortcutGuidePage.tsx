import { useRef } from 'react'
import { openDeviceSettings } from '../../../host/makerPages'
import { PrimaryButton, SecondaryButton, ShadowCard } from '../../../ui/buttons'
import { Carousel } from '../../../ui/Carousel'
import { type AnimationPlayer, PagAssetView } from '../../../ui/motion/PagAssetView'
import { TitledPageScaffold } from '../../../ui/TitledPageScaffold'
import { useObservable } from '../../../ui/useObservable'
import { LoopingVideo } from '../../../ui/videos/LoopingVideo'
import type { AutoRecordGuideViewModel } from './AutoRecordGuideViewModel'
import styles from './IosShortcutGuidePage.module.css'
import { type IosTriggerMethod, iosTriggerMethods } from './IosTriggerMethod'

export function IosShortcutGuidePage({ viewModel }: { viewModel: AutoRecordGuideViewModel }) {
  const step = useObservable(viewModel.step)
  return (
    <TitledPageScaffold title="开启自动记账">
      {step === 0 ? <ShortcutStep viewModel={viewModel} /> : <TriggerStep viewModel={viewModel} />}
    </TitledPageScaffold>
  )
}

function ShortcutStep({ viewModel }: { viewModel: AutoRecordGuideViewModel }) {
  const isAdded = useObservable(viewModel.isShortcutAdded)
  const player = useRef<AnimationPlayer>(null)
  return (
    <div className={styles.step}>
      <h2 className="medium15_333333">跟随引导完成以下设置 开启自动记账</h2>
      <ShadowCard className={styles.shortcut}>
        <button
          type="button"
          className={styles.animation}
          aria-label="重新播放"
          onClick={() => player.current?.start()}
        >
          <PagAssetView
            name="iosShortcut"
            width={400}
            height={223}
            repeat={-1}
            onCreated={(created) => {
              player.current = created
              created.start()
            }}
          />
        </button>
        <p className="medium14_333333">第一步：添加 啾朵口袋 快捷指令</p>
        <PrimaryButton onTap={() => viewModel.addShortcut()}>去添加快捷指令</PrimaryButton>
      </ShadowCard>
      <PrimaryButton isIncomplete={!isAdded} onTap={() => viewModel.goOn()}>
        下一步
      </PrimaryButton>
    </div>
  )
}

function TriggerStep({ viewModel }: { viewModel: AutoRecordGuideViewModel }) {
  const way = useObservable(viewModel.way)
  return (
    <div className={styles.step}>
      <Carousel
        items={iosTriggerMethods}
        position={way}
        hasEnds
        onTurn={(position) => {
          viewModel.way.value = position
        }}
        turnTime={300}
        label="触发方式"
        className={styles.ways}
      >
        {(method) => <TriggerCard method={method} />}
      </Carousel>
      <div className={styles.dots}>
        {iosTriggerMethods.map(({ title }, index) => (
          <button
            key={title}
            type="button"
            aria-label={title}
            aria-current={index === way}
            onClick={() => {
              viewModel.way.value = index
            }}
          />
        ))}
      </div>
      <div className={styles.buttons} style={{ gridTemplateColumns: '129fr 198fr' }}>
        <SecondaryButton
          onTap={() => {
            viewModel.step.value = 0
          }}
        >
          上一步
        </SecondaryButton>
        <PrimaryButton onTap={() => viewModel.finish()}>完成设置</PrimaryButton>
      </div>
    </div>
  )
}

function TriggerCard({ method }: { method: IosTriggerMethod }) {
  return (
    <ShadowCard className={styles.way}>
      <h2 className="medium15_333333">{method.title}</h2>
      <LoopingVideo source={method.video} className={styles.film} />
      {method.lines.map((line) => (
        <p key={line} className="regular13_666666">
          {line}
        </p>
      ))}
      {method.hasSetting && <PrimaryButton onTap={openDeviceSettings}>去设置</PrimaryButton>}
    </ShadowCard>
  )
}
