import avatar from '../../ui/pictures/avatar-girl.svg'
import building from '../../ui/pictures/mascot-building.svg'
import pair from '../../ui/pictures/match-pair.svg'
import wallet from '../../ui/pictures/wallet.svg'

const link = 'https://example.com/video'

export const sampleSubmissions = [
  { title: '抖音活动一', created_at: '2025-05-15 14:34:56', link, status: 3 },
  { title: '抖音活动二', created_at: '2025-05-15 14:34:48', link, status: 2, refuse_reason: 'aaaaa' },
  { title: '抖音活动三', created_at: '2025-05-15 14:24:27', link, status: 1, qr_code: wallet },
]

const pictures = [building, pair, wallet, avatar]

export const samplePhotos = [...pictures, ...pictures].map((source, index) => ({
  source,
  tag: String(index),
}))
