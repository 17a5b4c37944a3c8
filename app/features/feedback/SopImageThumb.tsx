import { type FeedbackResourceModel, SopFileType } from '../../../shared/records/feedback'
import play from '../../ui/icons/play.svg'
import { NetworkImage } from '../../ui/pictures'
import { TapGuard } from '../../ui/TapGuard'
import { type FeedbackDraftFile, photoTagOf, sopConfig } from './SopHostConfig'
import styles from './SopImageThumb.module.css'

const frameOf = ({ url, type }: FeedbackResourceModel) =>
  type === SopFileType.video.name ? `${url}?vframe/jpg/offset/1` : url

/** So that five fit into a card. */
const side = 59

interface Props {
  media: FeedbackDraftFile | FeedbackResourceModel
  /** What an image can show of a file on this phone. */
  source?: string
  label: string
}

/** A picture or video of a report, small. A tap shows it as it is. */
export function SopImageThumb({ media, source, label }: Props) {
  const isVideo =
    'url' in media ? media.type === SopFileType.video.name : media.fileType === SopFileType.video
  return (
    <TapGuard
      className={styles.thumb}
      aria-label={`${isVideo ? '视频' : '图片'} ${label}`}
      data-photo-tag={photoTagOf(media)}
      onTap={() => sopConfig().previewMedia?.(media)}
    >
      {'url' in media ? (
        <NetworkImage source={frameOf(media)} width={side} height={side} fade={0} />
      ) : (
        <img src={source} alt="" width={side} height={side} />
      )}
      {isVideo && <img src={play} alt="" width={24} height={24} className={styles.play} />}
    </TapGuard>
  )
}
