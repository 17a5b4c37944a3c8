import { type CSSProperties, useEffect, useRef, useState } from 'react'
import { pictureGroups } from '../../../shared/categoryPictures'
import type { TypeIconModel } from '../../../shared/records/category'
import { classes } from '../../ui/classes'
import { animateValue } from '../../ui/motion/animateValue'
import { dismissOverlay, showOverlay } from '../../ui/overlay'
import { RoundedImage } from '../../ui/pictures'
import { adaptHeight } from '../../ui/screen'
import { ConfirmSheet } from '../../ui/sheets/ConfirmSheet'
import { KeepAliveWrapper } from '../../ui/tabs'
import { showToast } from '../../ui/toast'
import styles from './BillCategoryCreateDialog.module.css'
import type { CategoryFace } from './BillCategoryRepository'

const tag = 'BillCategoryCreateDialog'
const longestName = 4
/** ms in which the pages of pictures turn */
const turnTime = 300

interface Props {
  /** None for a new one. */
  category?: CategoryFace | undefined
  groups: readonly TypeIconModel[]
  /** Closes the dialog by its tag once the category is saved. */
  onConfirm(face: CategoryFace, tag: string): unknown
}

/** Name and picture of a category. */
export function showCategoryCreateDialog(props: Props): void {
  void showOverlay(<BillCategoryCreateDialog {...props} />, { tag, align: 'bottom' })
}

const hasNonSpaceText = (text: string) => text.trim() !== ''

function BillCategoryCreateDialog({ category, groups, onConfirm }: Props) {
  const [name, setName] = useState(category?.name ?? '')
  const [icon, setIcon] = useState(category?.icon ?? '')
  // What a keyboard is still putting together may be longer, and an emoji takes one place.
  const type = (text: string, isComposing = false) =>
    setName(isComposing ? text : [...text].slice(0, longestName).join(''))
  const confirm = () => {
    if (!name) showToast('请输入自定义名称')
    else if (!icon) showToast('请选择自定义图标')
    else if (!hasNonSpaceText(name)) showToast('存在内容未填写完成')
    else return onConfirm({ name, icon }, tag)
  }
  return (
    <ConfirmSheet
      title={<span className="medium14_333333">添加类目设置</span>}
      className={styles.sheet}
      isComplete={icon !== '' && hasNonSpaceText(name)}
      onCancel={() => dismissOverlay(tag)}
      onConfirm={confirm}
    >
      <label className={styles.name}>
        <span className="medium15_333333">自定义名称</span>
        <input
          className="medium13_333333"
          placeholder={`请输入类目名称 （不超过${longestName}个字）`}
          value={name}
          onChange={({ target, nativeEvent }) => type(target.value, (nativeEvent as InputEvent).isComposing)}
          onCompositionEnd={(event) => type(event.currentTarget.value)}
        />
      </label>
      <h3 className="medium15_333333">自定义图标</h3>
      <IconPicker groups={groups} chosen={icon} onChoose={setIcon} />
    </ConfirmSheet>
  )
}

const pictures = pictureGroups.flatMap((group) => group.pictures)
const labelOf = (url: string) => pictures.find(({ file }) => url.endsWith(`/${file}`))?.label

interface IconPickerProps {
  groups: readonly TypeIconModel[]
  chosen: string
  onChoose(icon: string): void
}

/** Gives what stops it. */
function scrollIntoSight(picture: HTMLElement | null): () => void {
  const list = picture?.parentElement
  const start = list?.scrollTop ?? 0
  const way = picture ? picture.offsetTop - start - (adaptHeight(443) - 80) : 0
  if (!list || way < 0) return () => {}
  return animateValue({ duration: 300, easing: 'cubic-bezier(0.25, 0.1, 0.25, 1)' }, (part) => {
    list.scrollTop = start + way * part
  })
}

/** The groups on the left turn the pages on the right. */
function IconPicker({ groups, chosen, onChoose }: IconPickerProps) {
  const [index, setIndex] = useState(() =>
    Math.max(
      0,
      groups.findIndex(({ urls }) => urls?.includes(chosen)),
    ),
  )
  // The first page stands there before they turn to that of the picture.
  const [page, setPage] = useState(0)
  useEffect(() => setPage(index), [index])
  const first = useRef<HTMLButtonElement>(null)
  // The picture that a category has comes into sight once its page is there.
  useEffect(() => {
    let stop = () => {}
    const timer = setTimeout(() => {
      stop = scrollIntoSight(first.current)
    }, turnTime)
    return () => {
      clearTimeout(timer)
      stop()
    }
  }, [])
  return (
    <div className={styles.picker}>
      <div className={styles.groups} role="tablist">
        {groups.map(({ type }, position) => (
          <button
            key={type}
            type="button"
            role="tab"
            aria-selected={position === index}
            onClick={() => setIndex(position)}
          >
            {type}
          </button>
        ))}
      </div>
      <div className={styles.window}>
        <div className={styles.pages} style={{ '--page': page } as CSSProperties}>
          {groups.map(({ type, urls }, position) => (
            <div key={type} className={styles.page} inert={position !== index}>
              <KeepAliveWrapper isShown={position === index}>
                {urls?.map((url) => (
                  <button
                    key={url}
                    ref={url === chosen ? first : undefined}
                    type="button"
                    className={classes(styles.icon, url === chosen && styles.chosen)}
                    aria-label={labelOf(url)}
                    aria-pressed={url === chosen}
                    onClick={() => onChoose(url)}
                  >
                    <RoundedImage source={url} width={28} />
                  </button>
                ))}
              </KeepAliveWrapper>
            </div>
          ))}
        </div>
      </div>
    </div>
  )
}
