import { ShadowCard } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import { SettingSwitchRow } from '../../../ui/rows'
import { screenWidth } from '../../../ui/screen'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { VideoWidget } from '../../../ui/videos/VideoWidget'
import guide from '../videos/android-guide.mp4'
import { AndroidAutoSave, autoSavePermissionSteps } from './AndroidAutoSave'
import styles from './AutoSaveGuideSection.module.css'
import type { AutoSaveViewModel } from './AutoSaveViewModel'

/** Without it nothing is noted, so it is offered also where nobody knows the maker's pages. No tutorial has its place. */
const onEveryPhone = { step: AndroidAutoSave.accessbility, place: null }

/** What an Android phone needs before it notes payments: the switch, and a card for each permission. */
export function AutoSaveGuideSection({ viewModel }: { viewModel: AutoSaveViewModel }) {
  const isOn = useObservable(viewModel.isOn)
  const width = screenWidth() - 32
  const known = autoSavePermissionSteps()
  const steps = known.length > 0 ? known : [onEveryPhone]
  return (
    <>
      <ShadowCard className={styles.card}>
        <VideoWidget source={guide} width={width} height={(width * 193) / 343} radius={8} iconSize={48} />
      </ShadowCard>
      <div className={styles.switch}>
        <SettingSwitchRow
          title="开始自动记账"
          value={isOn}
          onChange={() => viewModel.onAutoSaveSwitchTap()}
          insets={20}
          margin={6}
        />
      </div>
      <h2 className={`${styles.heading} medium15_333333`}>打开以下权限 激活自动记账</h2>
      <div className={styles.steps}>
        {steps.map(({ step, place }, index) => (
          <ShadowCard key={step.name} className={classes(styles.card, styles.step)}>
            <h3 className="medium14_333333">
              权限{index + 1}：打开啾朵记账的<em className="medium15_E26955">{step.label}</em>权限
            </h3>
            <StatusButton step={step} viewModel={viewModel} />
            <div className={`${styles.help} regular15_999999`}>
              <TapGuard onTap={() => viewModel.playStepVideo(step)}>视频教程</TapGuard>
              {place !== null && (
                <TapGuard onTap={() => viewModel.openStepTutorial(place)}>图文教程</TapGuard>
              )}
            </div>
          </ShadowCard>
        ))}
      </div>
    </>
  )
}

function StatusButton({ step, viewModel }: { step: AndroidAutoSave; viewModel: AutoSaveViewModel }) {
  const isServiceOn = useObservable(viewModel.isServiceOn)
  if (step !== AndroidAutoSave.accessbility) {
    return (
      <TapGuard
        className={`${styles.status} medium14_333333`}
        onTap={() => viewModel.openPermissionStep(step)}
      >
        去检查
      </TapGuard>
    )
  }
  return (
    <TapGuard
      className={classes(styles.status, isServiceOn ? `${styles.done} medium14_666666` : 'medium14_333333')}
      onTap={() => viewModel.openAccessibilitySettings()}
    >
      {isServiceOn ? '已开启' : '去开启'}
    </TapGuard>
  )
}
