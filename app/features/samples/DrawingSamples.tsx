import { useRef, useState } from 'react'
import { PrimaryButton } from '../../ui/buttons'
import { ArcGauge } from '../../ui/drawings/ArcGauge'
import { ArcGaugePainter } from '../../ui/drawings/ArcGaugePainter'
import { DonutChartPainter } from '../../ui/drawings/DonutChartPainter'
import { DotsIndicatorPainter } from '../../ui/drawings/DotsIndicatorPainter'
import { DrawnCircle } from '../../ui/drawings/DrawnCircle'
import { DashedLinePainter, VerticalDashedLinePainter, VerticalLinePainter } from '../../ui/drawings/lines'
import { RingChartView } from '../../ui/drawings/RingChartView'
import { SegmentedRingPainter } from '../../ui/drawings/SegmentedRingPainter'
import { SpotlightMaskPainter } from '../../ui/drawings/SpotlightMaskPainter'
import {
  BubbleTailPainter,
  CornerTrianglePainter,
  CrossPainter,
  DirectionTrianglePainter,
} from '../../ui/drawings/shapes'
import { TwoDotFlipIndicator } from '../../ui/drawings/TwoDotFlipIndicator'
import { VoiceWavePainter } from '../../ui/drawings/VoiceWavePainter'
import { UnderlinedText } from '../../ui/marks'
import styles from './DrawingSamples.module.css'
import { Sample } from './Sample'
import { RangeSetting, TextSetting } from './settings'

const colors = ['#fbde73', '#5ea1f6', '#ee7782', '#68bf4d', '#e8bc1b', '#f69653']
const directions = ['left', 'right', 'up', 'down'] as const
const corners = ['topLeft', 'bottomRight', 'topRight'] as const

export function DrawingSamples() {
  return (
    <>
      <DonutSample />
      <RingSample />
      <RingChartSample />
      <GaugeSample />
      <DotsSample />
      <FlipSample />
      <WaveSample />
      <Sample name="SpotlightMaskPainter">
        <div className={styles.stage}>
          <p>先看这里</p>
          <SpotlightMaskPainter target={{ x: 12, y: 12, width: 90, height: 40 }} />
        </div>
      </Sample>
      <Sample name="lines">
        <DashedLinePainter />
        <div className={styles.row} style={{ height: 40 }}>
          <VerticalDashedLinePainter />
          <VerticalLinePainter color="#fbde73" />
          <UnderlinedText gap={2}>UnderlinedText</UnderlinedText>
        </div>
      </Sample>
      <Sample name="DrawnCircle">
        <DrawnCircle size={81} />
      </Sample>
      <Sample name="shapes">
        <div className={styles.row}>
          {directions.map((direction) => (
            <DirectionTrianglePainter
              key={direction}
              direction={direction}
              color="#333333"
              width={16}
              height={16}
            />
          ))}
        </div>
        <div className={styles.dark}>
          {corners.map((corner) => (
            <CornerTrianglePainter key={corner} corner={corner} width={24} height={24} />
          ))}
          <CrossPainter width={20} height={20} />
          <BubbleTailPainter width={20} height={12} />
        </div>
      </Sample>
    </>
  )
}

function DonutSample() {
  const [values, setValues] = useState('45 25 18 7 5')
  const parts = values
    .split(/\s+/)
    .filter(Boolean)
    .map((value, index) => ({
      label: `分类${index + 1}`,
      value: Number(value) || 0,
      color: colors[index % colors.length] ?? '',
    }))
  return (
    <Sample name="DonutChartPainter" about="一成以上的标出名称">
      <TextSetting label="数值" value={values} onChange={setValues} />
      <div className={styles.chart}>
        <DonutChartPainter parts={parts} width={160} height={160} />
      </div>
    </Sample>
  )
}

const ringSegments = [
  { share: 0.5, color: '#5ea1f6' },
  { share: 0.2, color: '#ee7782' },
]

function RingSample() {
  const [fraction, setFraction] = useState(0.75)
  const [progress, setProgress] = useState(1)
  return (
    <Sample name="SegmentedRingPainter">
      <RangeSetting label="圆环长度" value={fraction} onChange={setFraction} />
      <RangeSetting label="进度" value={progress} onChange={setProgress} />
      <div className={styles.chart}>
        <SegmentedRingPainter
          size={140}
          strokeWidth={16}
          ringFraction={fraction}
          progress={progress}
          segments={ringSegments}
        />
      </div>
    </Sample>
  )
}

function RingChartSample() {
  const [isPlayed, setPlayed] = useState(false)
  return (
    <Sample name="RingChartView" about="只画一次">
      <div className={styles.chart}>
        <RingChartView segments={ringSegments} strokeWidth={16} size={140} isPlayed={isPlayed} />
      </div>
      <PrimaryButton onTap={() => setPlayed(true)}>开始</PrimaryButton>
    </Sample>
  )
}

function GaugeSample() {
  const [ratio, setRatio] = useState(0.6)
  return (
    <Sample name="ArcGaugePainter">
      <RangeSetting label="比例" value={ratio} onChange={setRatio} />
      <div className={styles.chart}>
        <ArcGaugePainter ratio={ratio} width={220} height={110} strokeWidth={12} color="#fbde73" shift={20} />
      </div>
      <ArcGauge ratio={ratio} width={287} strokeWidth={22} color="#fbde73">
        ArcGauge
      </ArcGauge>
    </Sample>
  )
}

function DotsSample() {
  const [position, setPosition] = useState(0.3)
  return (
    <Sample name="DotsIndicatorPainter" about="最后一页之后回到第一页">
      <RangeSetting label="位置" value={position} onChange={setPosition} />
      <div className={styles.row}>
        <DotsIndicatorPainter count={4} position={position * 4} />
        <DotsIndicatorPainter count={4} position={position * 4} idleSize={8} />
      </div>
    </Sample>
  )
}

function FlipSample() {
  const pages = useRef<HTMLDivElement>(null)
  return (
    <Sample name="TwoDotFlipIndicator">
      <div ref={pages} className={styles.pages}>
        <p>第一页，向左滑</p>
        <p>第二页</p>
      </div>
      <div className={styles.chart}>
        <TwoDotFlipIndicator pages={pages} />
      </div>
    </Sample>
  )
}

function WaveSample() {
  const [phase, setPhase] = useState(0.3)
  const [amplitude, setAmplitude] = useState(0.8)
  return (
    <Sample name="VoiceWavePainter">
      <RangeSetting label="相位" value={phase} onChange={setPhase} />
      <RangeSetting label="音量" value={amplitude} onChange={setAmplitude} />
      <div className={styles.dark}>
        <VoiceWavePainter width={240} height={40} phase={phase} amplitude={amplitude} />
      </div>
    </Sample>
  )
}
