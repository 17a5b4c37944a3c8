import type { CouponModel } from '../../../shared/records/home'
import { LoadStatePageScaffold } from '../../ui/LoadStatePageScaffold'
import { RoundedImage } from '../../ui/pictures'
import banner from '../../ui/pictures/coupon-banner.svg'
import redPacket from '../../ui/pictures/red-packet.svg'
import { TapGuard } from '../../ui/TapGuard'
import styles from './CouponListPage.module.css'
import type { CouponListViewModel } from './CouponListViewModel'

export function CouponListPage({ viewModel }: { viewModel: CouponListViewModel }) {
  return (
    <LoadStatePageScaffold title="外卖红包天天领">
      <img src={banner} alt="" className={styles.banner} />
      <ul className={styles.list}>
        {viewModel.coupons.map((coupon, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes, and coupons have no ids
          <li key={index}>
            <CouponCard coupon={coupon} onTap={() => viewModel.openCoupon(coupon)} />
          </li>
        ))}
      </ul>
    </LoadStatePageScaffold>
  )
}

function CouponCard({ coupon, onTap }: { coupon: CouponModel; onTap(): unknown }) {
  const { image, name, description, start_time, end_time } = coupon
  const packet = (
    <span className={styles.packet}>
      <img src={redPacket} alt="" width={48} height={48} />
    </span>
  )
  return (
    <TapGuard className={styles.card} onTap={onTap}>
      <RoundedImage source={image} width={143} height={77} radius={4} fit="contain" placeholder={packet} />
      <div className={styles.texts}>
        <p className="medium14_333333">{name}</p>
        <p className="regular13_666666">{description}</p>
        <p className="regular13_666666">
          {start_time} 至 {end_time}
        </p>
      </div>
    </TapGuard>
  )
}
