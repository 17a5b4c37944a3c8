import { type FeatureEntryModel, FeatureInfoTagStyle } from '../../../../shared/records/home'
import { ImagePlaceholder, RoundedImage } from '../../../ui/pictures'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { mxim } from '../../chat/MXIM'
import { HomeGuideTarget } from '../guides/HomeGuideTarget'
import { assistantEntranceGuide } from '../guides/homeGuides'
import { FeatureCountBadge } from './FeatureCountBadge'
import type { FeatureEntriesVM } from './FeatureEntriesVM'
import styles from './HomeFeatureGrid.module.css'

/** The shortcuts, four in a row. */
export function HomeFeatureGrid({ viewModel }: { viewModel: FeatureEntriesVM }) {
  useObservable(viewModel)
  const features = viewModel.features.value
  if (features.length === 0) return <div className={styles.none} />
  return (
    <nav className={styles.grid} aria-label="快捷功能">
      {features.map((entry) => (
        <FeatureEntryTile key={entry.id} entry={entry} viewModel={viewModel} />
      ))}
    </nav>
  )
}

function FeatureEntryTile({ entry, viewModel }: { entry: FeatureEntryModel; viewModel: FeatureEntriesVM }) {
  const unread = useObservable(mxim().unreadCount)
  const isChat = entry.route === '/butler/butler_v2' && unread > 0
  const tile = (
    <TapGuard className={styles.entry} onTap={() => viewModel.openFeatureEntry(entry)}>
      <RoundedImage source={entry.icon} width={40} placeholder={<ImagePlaceholder radius={20} />} />
      <span className={styles.name}>{entry.name}</span>
      {viewModel.featureRedDotVisible(entry) && <i className={styles.dot} />}
      {isChat && <FeatureCountBadge count={unread} className={styles.count} />}
      {!isChat && viewModel.featureTagVisible(entry) && <FeatureTag entry={entry} />}
    </TapGuard>
  )
  if (entry.route !== '/assistant') return tile
  return <HomeGuideTarget guide={assistantEntranceGuide()}>{tile}</HomeGuideTarget>
}

function FeatureTag({ entry: { tag, tag_style } }: { entry: FeatureEntryModel }) {
  if (tag_style !== FeatureInfoTagStyle.dot.value) return <span className={styles.tag}>{tag}</span>
  return <FeatureCountBadge count={Number.parseInt(tag, 10) || 0} className={styles.count} />
}
