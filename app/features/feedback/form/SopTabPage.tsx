import type { ReactNode } from 'react'
import { formatDate } from '../../../../shared/dates'
import { longestDescription, SubmitType } from '../../../../shared/records/feedback'
import { packageText } from '../../../core/texts/packageTexts'
import { PillButton } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import next from '../../../ui/icons/next.svg'
import add from '../../../ui/icons/plus.svg'
import remove from '../../../ui/icons/remove-badge.svg'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { SopImageThumb } from '../SopImageThumb'
import thumbs from '../SopImageThumb.module.css'
import styles from './SopTabPage.module.css'
import { mostFiles, type SopTabViewModel } from './SopTabViewModel'

/** One form as a page of its own. */
export function SingleFeedbackPage({ viewModel }: { viewModel: SopTabViewModel }) {
  const title = packageText('mx_sop', 'sopBugAndSuggests')
  return (
    <LoadStatePageScaffold title={title} titleView={<span className="medium17_333333">{title}</span>}>
      <SopTabPage viewModel={viewModel} />
    </LoadStatePageScaffold>
  )
}

export function SopTabPage({ viewModel }: { viewModel: SopTabViewModel }) {
  useObservable(viewModel)
  const { option, isIncomplete } = viewModel
  return (
    <div className={styles.form}>
      {(option.showTime || option.showCategory) && <CircumstancesCard viewModel={viewModel} />}
      <DescriptionCard viewModel={viewModel} />
      <MediaCard viewModel={viewModel} />
      <PillButton
        className={classes(styles.submit, isIncomplete && styles.incomplete)}
        onTap={() => viewModel.submitFeedbackForm()}
      >
        {packageText('mx_sop', 'sopSubmit')}
      </PillButton>
    </div>
  )
}

/** When it happened, and what it is about. */
function CircumstancesCard({ viewModel }: { viewModel: SopTabViewModel }) {
  const { category, option, time } = viewModel
  const text = (key: 'sopMonth' | 'sopDay' | 'sopHour' | 'sopMinute' | 'sopAround') =>
    packageText('mx_sop', key)
  const around = `MM${text('sopMonth')}dd${text('sopDay')} HH${text('sopHour')}mm${text('sopMinute')} `
  return (
    <section className={styles.card}>
      {option.showTime && (
        <ChoiceRow
          title={packageText('mx_sop', 'sopBugTimes')}
          hint={viewModel.submitAttempted.value && !time.hasValue && packageText('mx_sop', 'sopPlsChoseTime')}
          value={time.hasValue ? formatDate(time.value, around) + text('sopAround') : null}
          onTap={() => viewModel.chooseTime()}
        />
      )}
      {option.showCategory && (
        <ChoiceRow
          title={packageText('mx_sop', 'sopBugTypeLabel', '')}
          hint={
            viewModel.submitAttempted.value && !category.hasValue && packageText('mx_sop', 'sopPlsChoseType')
          }
          value={category.valueOrNull}
          onTap={() => viewModel.chooseCategory()}
        />
      )}
    </section>
  )
}

interface ChoiceRowProps {
  title: string
  hint: string | false
  value: string | null
  onTap(): unknown
}

function ChoiceRow({ title, hint, value, onTap }: ChoiceRowProps) {
  return (
    <TapGuard className={styles.choice} onTap={onTap}>
      <RequiredTitle hint={hint}>{title}</RequiredTitle>
      <span className={value === null ? 'regular13_999999' : 'regular13_333333'}>
        {value ?? packageText('mx_sop', 'sopPlsChose')}
      </span>
      <img src={next} alt="" width={16} height={16} />
    </TapGuard>
  )
}

function RequiredTitle({ children, hint }: { children: ReactNode; hint: string | false }) {
  return (
    <span className="medium14_333333">
      <i className={styles.alarm}>*</i>
      {children}
      {hint && <small className={styles.alarm}>{hint}</small>}
    </span>
  )
}

function DescriptionCard({ viewModel }: { viewModel: SopTabViewModel }) {
  const { desc, option, submitAttempted } = viewModel
  const hint = packageText('mx_sop', 'sopPlsTypeDetailDes')
  return (
    <section className={styles.card}>
      <RequiredTitle
        hint={submitAttempted.value && desc.value === '' && packageText('mx_sop', 'sopPlsTypeDes')}
      >
        {packageText(
          'mx_sop',
          option.kind === SubmitType.bug ? 'sopDescribtion' : 'sopCountQuesitonAndSuggest',
        )}
      </RequiredTitle>
      <div className={styles.description}>
        <textarea
          rows={5}
          maxLength={longestDescription}
          placeholder={hint}
          aria-label={hint}
          value={desc.value}
          // A mouse selects words here, and turns no page.
          onPointerDown={(event) => event.pointerType === 'mouse' && event.stopPropagation()}
          onChange={({ target }) => {
            desc.value = target.value
          }}
        />
        <span className="regular13_999999">
          {desc.value.length}/{longestDescription}
        </span>
      </div>
    </section>
  )
}

function MediaCard({ viewModel }: { viewModel: SopTabViewModel }) {
  const { files, option } = viewModel
  return (
    <section className={styles.card}>
      <h2 className="medium14_333333">
        {packageText('mx_sop', option.kind === SubmitType.bug ? 'sopReportImageTitle' : 'sopImage')}
      </h2>
      <div className={thumbs.grid}>
        {files.items.map((file, index) => (
          <div key={viewModel.sourceOf(file)} className={styles.file}>
            <SopImageThumb media={file} source={viewModel.sourceOf(file)} label={`${index + 1}`} />
            <button
              type="button"
              className={styles.remove}
              aria-label={`移除 ${index + 1}`}
              onClick={() => files.removeItem(file)}
            >
              <img src={remove} alt="" width={18} height={18} />
            </button>
          </div>
        ))}
        {files.length < mostFiles && (
          <TapGuard className={styles.add} aria-label="添加图片或视频" onTap={() => viewModel.addFiles()}>
            <img src={add} alt="" width={24} height={24} />
          </TapGuard>
        )}
      </div>
    </section>
  )
}
