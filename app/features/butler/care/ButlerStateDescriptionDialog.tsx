import { useState } from 'react'
import type { ButlerStateDescriptionPage } from '../../../../shared/records/butler'
import { Carousel } from '../../../ui/Carousel'
import { DotsIndicatorPainter } from '../../../ui/drawings/DotsIndicatorPainter'
import { showOverlay } from '../../../ui/overlay'
import { NetworkImage } from '../../../ui/pictures'
import styles from './ButlerStateDescriptionDialog.module.css'

/** What a meter is about, in pictures. */
export function showButlerMeterExplain(title: string, pages: ButlerStateDescriptionPage[]): void {
  if (pages.length > 0) void showOverlay(<ButlerStateDescriptionDialog title={title} pages={pages} />)
}

function ButlerStateDescriptionDialog(props: { title: string; pages: ButlerStateDescriptionPage[] }) {
  const { title, pages } = props
  const [position, setPosition] = useState(0)
  const shown = ((position % pages.length) + pages.length) % pages.length
  return (
    <section className={styles.card} aria-label={title}>
      <h2 className="medium17_333333">{title}</h2>
      <p className="regular13_666666">
        ({shown + 1}/{pages.length})
      </p>
      <p className={styles.text}>{pages[shown]?.desc}</p>
      <Carousel
        items={pages}
        position={position}
        onTurn={setPosition}
        turnTime={300}
        label={title}
        className={styles.pictures}
      >
        {({ url }) => <NetworkImage source={url} width={223} height={221} fit="contain" radius={12} />}
      </Carousel>
      <DotsIndicatorPainter count={pages.length} position={shown} step={14} />
    </section>
  )
}
