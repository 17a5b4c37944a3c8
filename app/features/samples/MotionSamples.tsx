import { useState } from 'react'
import { PrimaryButton, SecondaryButton } from '../../ui/buttons'
import { AnimatedOffsetView } from '../../ui/motion/AnimatedOffsetView'
import { FlyAwayWrapper } from '../../ui/motion/FlyAwayWrapper'
import { GifPlayerView } from '../../ui/motion/GifPlayerView'
import { LoadingAnimation } from '../../ui/motion/LoadingAnimation'
import { showOneShotLottieDialog } from '../../ui/motion/OneShotLottieDialog'
import { PressBounce } from '../../ui/motion/PressBounce'
import { ShakeWrapper } from '../../ui/motion/ShakeWrapper'
import { SlideUpInWidget } from '../../ui/motion/SlideUpInWidget'
import fireworks from '../../ui/pictures/fireworks.gif'
import mascot from '../../ui/pictures/mascot.svg'
import { showToast } from '../../ui/toast'
import styles from './MotionSamples.module.css'
import { AnswerSample, Sample } from './Sample'
import { RangeSetting, SwitchSetting } from './settings'

const picture = <img src={mascot} alt="" width={96} height={96} />

export function MotionSamples() {
  return (
    <>
      <AnswerSample name="OneShotLottieDialog" about="金币" run={() => showOneShotLottieDialog('coin')} />
      <AnswerSample
        name="OneShotLottieDialog redPacket"
        about="红包"
        run={() => showOneShotLottieDialog('redPacket')}
      />
      <GifSample />
      <SlideUpInSample />
      <FlyAwaySample />
      <ShakeSample />
      <Sample name="PressBounce">
        <div className={styles.stage}>
          <PressBounce onTap={() => showToast('啾')}>{picture}</PressBounce>
        </div>
      </Sample>
      <LoadingSample />
      <OffsetSample />
    </>
  )
}

function GifSample() {
  const [plays, setPlays] = useState(1)
  const [repeat, setRepeat] = useState(false)
  return (
    <Sample name="GifPlayerView">
      <SwitchSetting label="重复播放" value={repeat} onChange={setRepeat} />
      <div className={styles.stage}>
        <GifPlayerView
          key={plays}
          source={fireworks}
          width={180}
          height={180}
          repeat={repeat}
          onEnd={() => showToast('放完了')}
        />
      </div>
      <SecondaryButton onTap={() => setPlays(plays + 1)}>再放一次</SecondaryButton>
    </Sample>
  )
}

function SlideUpInSample() {
  const [plays, setPlays] = useState(1)
  return (
    <Sample name="SlideUpInWidget" about="等 300 毫秒，再升起 20">
      <div className={styles.stage}>
        <SlideUpInWidget key={plays} delay={300} distance={20}>
          {picture}
        </SlideUpInWidget>
      </div>
      <SecondaryButton onTap={() => setPlays(plays + 1)}>再来一次</SecondaryButton>
    </Sample>
  )
}

function FlyAwaySample() {
  const [isLeaving, setLeaving] = useState(false)
  return (
    <Sample name="FlyAwayWrapper">
      <div className={styles.stage}>
        <FlyAwayWrapper isLeaving={isLeaving} onEnd={() => setLeaving(false)}>
          {picture}
        </FlyAwayWrapper>
      </div>
      <PrimaryButton onTap={() => setLeaving(true)}>飞走</PrimaryButton>
    </Sample>
  )
}

function ShakeSample() {
  const [times, setTimes] = useState(0)
  return (
    <Sample name="ShakeWrapper">
      <div className={styles.stage}>
        <ShakeWrapper times={times}>{picture}</ShakeWrapper>
      </div>
      <PrimaryButton onTap={() => setTimes(times + 1)}>摇一摇</PrimaryButton>
    </Sample>
  )
}

function LoadingSample() {
  const [running, setRunning] = useState(true)
  return (
    <Sample name="LoadingAnimation">
      <SwitchSetting label="转动" value={running} onChange={setRunning} />
      <div className={styles.stage}>
        <LoadingAnimation running={running} />
      </div>
    </Sample>
  )
}

function OffsetSample() {
  const [x, setX] = useState(0)
  return (
    <Sample name="AnimatedOffsetView">
      <RangeSetting label="位移" value={x} onChange={setX} />
      <AnimatedOffsetView x={x * 200}>{picture}</AnimatedOffsetView>
    </Sample>
  )
}
