import { useState } from 'react'
import { PillButton } from '../../../ui/buttons'
import { Carousel } from '../../../ui/Carousel'
import { dismissOverlay, showOverlay } from '../../../ui/overlay'
import restore from '../../../ui/pictures/history-restore.svg'
import toPartner from '../../../ui/pictures/history-to-partner.svg'
import styles from './HistoryImportNoticeDialog.module.css'

const tag = 'history_shows_dialog'

const pages = [
  {
    text: '1、导入的数据将会恢复到历史的账单流水中，同一段匹配记录的数据可重复导入。',
    image: restore,
  },
  {
    text: '2、若选择恢复的账单关联方有“对方”，则会直接把账单关联至目前匹配对象下。',
    image: toPartner,
  },
]

export function showHistoryImportNotice(): void {
  void showOverlay(<HistoryImportNoticeDialog />, { tag, maskColor: 'rgb(0 0 0 / 40%)' })
}

function HistoryImportNoticeDialog() {
  const [index, setIndex] = useState(0)
  return (
    <div className={styles.dialog}>
      <section className={styles.card} aria-label="历史数据导入说明">
        <h2 className="medium17_333333">历史数据导入说明</h2>
        <p className="medium13_999999">
          （{index + 1}/{pages.length}）
        </p>
        <Carousel
          hasEnds
          items={pages}
          position={index}
          onTurn={setIndex}
          turnTime={300}
          label="说明"
          className={styles.pages}
        >
          {({ text, image }) => (
            <div className={styles.page}>
              <p className="medium13_999999">{text}</p>
              <img src={image} alt="" />
            </div>
          )}
        </Carousel>
        <div className={styles.dots} aria-hidden>
          {pages.map(({ text }, page) => (
            <i key={text} data-current={page === index} />
          ))}
        </div>
      </section>
      <div className={styles.button}>
        {index === pages.length - 1 && <PillButton onTap={() => dismissOverlay(tag)}>知道了</PillButton>}
      </div>
    </div>
  )
}
