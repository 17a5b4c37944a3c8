import { useState } from 'react'
import { ButlerBubbleAction, ButlerPhase } from '../../../shared/records/butler'
import { PrimaryButton, SecondaryButton } from '../../ui/buttons'
import { bearAnimations, eggAnimations } from '../butler/figure/animationNames'
import { ButlerAnimationQueue } from '../butler/figure/ButlerAnimationQueue'
import { ButlerEggAnimationQueue, eggStandby } from '../butler/figure/ButlerEggAnimationQueue'
import { ButlerSkeletonView } from '../butler/figure/ButlerSkeletonView'
import styles from './MotionSamples.module.css'
import { Sample } from './Sample'
import { ChoiceSetting, SwitchSetting, TextSetting } from './settings'

/** Begins as an egg, whatever the butler of the two people is. */
class SampleQueue extends ButlerAnimationQueue {
  protected override async begin(): Promise<boolean> {
    const isLoaded = await this.loadButlerSkeleton(ButlerPhase.incubating)
    this.enqueueButlerAnimations([eggStandby()], this.label)
    return isLoaded
  }
}

const animations = { egg: eggAnimations, bear: bearAnimations }

export function ButlerSamples() {
  return (
    <>
      <ActionSample />
      <EggSample />
    </>
  )
}

function ActionSample() {
  const [queue, setQueue] = useState(() => new SampleQueue('示例'))
  const [shape, setShape] = useState<'egg' | 'bear'>('egg')
  const [names, setNames] = useState('egg-huxi')
  const [loop, setLoop] = useState(true)
  const [priority, setPriority] = useState('1')
  const enqueue = () => {
    const animation = names.split(' ').map((identifier) => ({ identifier, loop, duration: loop ? 3 : 0 }))
    const action = ButlerBubbleAction.fromJson({ shape, animation, priority: Number(priority) || 0 })
    queue.enqueueButlerAnimations([action], '示例')
  }
  return (
    <Sample name="ButlerAnimationQueue" about="几个动作之间空一格。蛋会变成熊，熊不会变回蛋">
      <div className={styles.stage}>
        <ButlerSkeletonView queue={queue} width={200} height={360} />
      </div>
      <ChoiceSetting label="形象" value={shape} onChange={setShape} options={['egg', 'bear']} />
      <ChoiceSetting label="动作" value="" onChange={setNames} options={['', ...animations[shape]]} />
      <TextSetting label="播放" value={names} onChange={setNames} />
      <SwitchSetting label="循环" value={loop} onChange={setLoop} />
      <TextSetting label="优先级" value={priority} onChange={setPriority} />
      <PrimaryButton onTap={enqueue}>加入队列</PrimaryButton>
      <SecondaryButton onTap={() => setQueue(new SampleQueue('示例'))}>重新开始</SecondaryButton>
    </Sample>
  )
}

function EggSample() {
  const [queue, setQueue] = useState(() => new ButlerEggAnimationQueue('示例'))
  const poke = ButlerBubbleAction.fromJson({
    shape: 'egg',
    animation: [{ identifier: 'egg-poke' }],
    priority: 1,
  })
  return (
    <Sample name="ButlerEggAnimationQueue">
      <div className={styles.stage}>
        <ButlerSkeletonView queue={queue} width={154} height={330} />
      </div>
      <PrimaryButton onTap={() => queue.enqueueButlerAnimations([poke], '示例')}>破壳</PrimaryButton>
      <SecondaryButton onTap={() => setQueue(new ButlerEggAnimationQueue('示例'))}>重新开始</SecondaryButton>
    </Sample>
  )
}
