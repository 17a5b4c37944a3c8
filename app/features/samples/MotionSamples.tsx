import { useState } from 'react'
import { PrimaryButton, SecondaryButton } from '../../ui/buttons'
import { Carousel } from '../../ui/Carousel'
import { AnimatedOffsetView } from '../../ui/motion/AnimatedOffsetView'
import { CountingNumber } from '../../ui/motion/CountingNumber'
import { Fireworks } from '../../ui/motion/Fireworks'
import { FlyAwayWrapper } from '../../ui/motion/FlyAwayWrapper'
import { GifPlayerView } from '../../ui/motion/GifPlayerView'
import { LoadingAnimation } from '../../ui/motion/LoadingAnimation'
import { showOneShotLottieDialog } from '../../ui/motion/OneShotLottieDialog'
import { PressBounce } from '../../ui/motion/PressBounce'
import { RollingNumberText } from '../../ui/motion/RollingNumberText'
import { ShakeAnimationController, ShakeWrapper } from '../../ui/motion/ShakeWrapper'
import { SlideUpInWidget } from '../../ui/motion/SlideUpInWidget'
import { Ticker } from '../../ui/motion/Ticker'
import { TypewriterText } from '../../ui/motion/TypewriterText'
import mascot from '../../ui/pictures/mascot.svg'
import taskCompleted from '../../ui/pictures/task-completed.gif'
import { showToast } from '../../ui/toast'
import styles from './MotionSamples.module.css'
import { AnswerSample, Sample } from './Sample'
import { RangeSetting, SwitchSetting, TextSetting } from './settings'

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
      <FireworksSample />
      <CarouselSample />
      <SlideUpInSample />
      <FlyAwaySample />
      <ShakeSample />
      <Sample name="PressBounce">
        <div className={styles.stage}>
          <PressBounce onTap={() => showToast('啾')}>{picture}</PressBounce>
        </div>
      </Sample>
      <RollingSample />
      <CountingSample />
      <Sample name="Ticker" about="每 2 秒换一行">
        <Ticker height={28} rows={['第一行', '第二行', '第三行']} />
      </Sample>
      <TypewriterSample />
      <LoadingSample />
      <OffsetSample />
    </>
  )
}

function TypewriterSample() {
  const [text, setText] = useState('你好呀，我们是小啾朵～')
  return (
    <Sample name="TypewriterText">
      <TextSetting label="文字" value={text} onChange={setText} />
      <p className="medium14_333333">
        <TypewriterText text={text} />
      </p>
    </Sample>
  )
}

function CarouselSample() {
  const [position, setPosition] = useState(0)
  const [isTurning, setTurning] = useState(true)
  return (
    <Sample name="Carousel" about="用手指或鼠标拖动">
      <SwitchSetting label="自动播放" value={isTurning} onChange={setTurning} />
      <Carousel
        items={['第一页', '第二页', '第三页']}
        position={position}
        onTurn={setPosition}
        turnEvery={isTurning ? 2000 : undefined}
        label="示例"
        className={styles.carousel}
      >
        {(text) => text}
      </Carousel>
    </Sample>
  )
}

function GifSample() {
  const [plays, setPlays] = useState(1)
  const [repeat, setRepeat] = useState(false)
  return (
    <Sample name="GifPlayerView">
      <SwitchSetting label="重复播放" value={repeat} onChange={setRepeat} />
      <div className={styles.stage}>
        <GifPlayerView key={plays} source={taskCompleted} width={180} height={180} repeat={repeat} />
      </div>
      <SecondaryButton onTap={() => setPlays(plays + 1)}>再放一次</SecondaryButton>
    </Sample>
  )
}

function FireworksSample() {
  const [plays, setPlays] = useState(0)
  return (
    <Sample name="Fireworks">
      <SecondaryButton onTap={() => setPlays(plays + 1)}>放烟花</SecondaryButton>
      {plays > 0 && <Fireworks key={plays} onEnd={() => showToast('放完了')} />}
    </Sample>
  )
}

function SlideUpInSample() {
  const [plays, setPlays] = useState(1)
  const [isLeaving, setLeaving] = useState(false)
  return (
    <Sample name="SlideUpInWidget" about="等 300 毫秒，再升起 20">
      <SwitchSetting label="沉下去" value={isLeaving} onChange={setLeaving} />
      <div className={styles.stage}>
        <SlideUpInWidget key={plays} delay={300} distance={20} isLeaving={isLeaving}>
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
  const [controller] = useState(() => new ShakeAnimationController())
  return (
    <Sample name="ShakeWrapper">
      <div className={styles.stage}>
        <ShakeWrapper controller={controller}>{picture}</ShakeWrapper>
      </div>
      <PrimaryButton onTap={() => controller.toggleShake(true, 3)}>摇一摇</PrimaryButton>
      <SecondaryButton onTap={() => controller.toggleShake(true, 0)}>一直摇</SecondaryButton>
      <SecondaryButton onTap={() => controller.toggleShake(false, 0)}>停</SecondaryButton>
    </Sample>
  )
}

function RollingSample() {
  const [value, setValue] = useState('82.75')
  return (
    <Sample name="RollingNumberText">
      <TextSetting label="数值" value={value} onChange={setValue} />
      <div className={styles.stage}>
        <RollingNumberText key={value} template="00.00" value={value} />
      </div>
    </Sample>
  )
}

function CountingSample() {
  const [value, setValue] = useState(1250)
  return (
    <Sample name="CountingNumber">
      <CountingNumber value={value}>{(shown) => <p>{shown}</p>}</CountingNumber>
      <SecondaryButton onTap={() => setValue(value + 875)}>加 875</SecondaryButton>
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
