import { PillButton } from '../../ui/buttons'
import { classes } from '../../ui/classes'
import arrow from '../../ui/icons/arrow-down-small.svg'
import { LayoutStyle } from '../../ui/LayoutStyle'
import { LoadStatePageScaffold } from '../../ui/LoadStatePageScaffold'
import icon from '../../ui/pictures/mascot-head.svg'
import { TapGuard } from '../../ui/TapGuard'
import { useObservable } from '../../ui/useObservable'
import { uploadUserLog } from '../account/uploadUserLog'
import { agreementLink, openAgreementPage } from '../login/agreements'
import { upgradeService } from '../upgrade/UpgradeService'
import styles from './AboutPage.module.css'
import type { AboutViewModel } from './AboutViewModel'
import { BuildInfoPanel } from './BuildInfoPanel'

const agreements = ['privacy', 'user'] as const

export function AboutPage({ viewModel }: { viewModel: AboutViewModel }) {
  const build = useObservable(viewModel.build)
  return (
    <LoadStatePageScaffold
      title="关于我们"
      layout={build ? LayoutStyle.fromAppBarBottom : LayoutStyle.fromTop}
    >
      {build ? <BuildInfoPanel build={build} /> : <AboutBody viewModel={viewModel} />}
    </LoadStatePageScaffold>
  )
}

function AboutBody({ viewModel }: { viewModel: AboutViewModel }) {
  const app = useObservable(viewModel.app)
  const hasUpdate = useObservable(upgradeService().hasUpdate)
  return (
    <div className={styles.page}>
      {/* Both count taps, also quick ones. */}
      <button type="button" className={styles.icon} onClick={() => viewModel.onAboutIconTap()}>
        <img src={icon} alt="图标" width={95} height={95} />
      </button>
      <button type="button" className="medium17_333333" onClick={() => viewModel.onAboutNameTap()}>
        {app?.appName}
      </button>
      <div className={classes(styles.update, hasUpdate && styles.offered)}>
        <PillButton className={styles.pill} onTap={() => viewModel.checkUpdateFromAbout()}>
          检查更新
        </PillButton>
        {hasUpdate && (
          <span className={styles.marker}>
            有新版本
            <img src={arrow} alt="" width={10} height={8} />
          </span>
        )}
      </div>
      <PillButton className={classes(styles.pill, styles.log)} color="var(--line)" onTap={uploadUserLog}>
        上传日志
      </PillButton>
      <p className="regular13_666666">{app && `当前版本：V${app.version}(${app.buildNumber})`}</p>
      <footer className={styles.links}>
        {agreements.map((type) => {
          const { text, color } = agreementLink(type)
          return (
            <TapGuard key={type} style={{ color }} onTap={() => openAgreementPage(type)}>
              {text}
            </TapGuard>
          )
        })}
      </footer>
      {viewModel.filingLines.length > 0 && (
        <TapGuard className={styles.filings} onTap={() => viewModel.openFilingLookup()}>
          {viewModel.filingLines.join('\n')}
        </TapGuard>
      )}
    </div>
  )
}
