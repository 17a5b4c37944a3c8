import { type FormEvent, type RefObject, useEffect, useRef } from 'react'
import type { Observable } from '../../../core/Observable'
import clear from '../../../ui/icons/close.svg'
import searchIcon from '../../../ui/icons/search.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import styles from './SearchKeywordField.module.css'

interface Props {
  keyword: Observable<string>
  field: RefObject<HTMLInputElement | null>
  onSubmit(): unknown
}

/** The page has slid in by then; a keyboard that opens earlier makes it jump. */
const focusDelay = 300

/** Takes the keyboard once, when its page opens. */
export function SearchKeywordField({ keyword, field, onSubmit }: Props) {
  const text = useObservable(keyword)
  const hadFocus = useRef(false)
  useEffect(() => {
    if (hadFocus.current) return
    const timer = setTimeout(() => {
      hadFocus.current = true
      field.current?.focus()
    }, focusDelay)
    return () => clearTimeout(timer)
  }, [field])
  const submit = (event: FormEvent) => {
    event.preventDefault()
    void onSubmit()
  }
  const empty = () => {
    keyword.value = ''
    field.current?.focus()
  }
  return (
    <form className={styles.field} onSubmit={submit}>
      <img src={searchIcon} alt="" width={20} height={20} />
      <input
        ref={field}
        className="medium14_333333"
        aria-label="关键字"
        placeholder="搜索"
        enterKeyHint="search"
        maxLength={200}
        value={text}
        onChange={(event) => {
          keyword.value = event.target.value
        }}
      />
      {text && (
        <TapGuard className={styles.clear} aria-label="清空" onTap={empty}>
          <img src={clear} alt="" width={16} height={16} />
        </TapGuard>
      )}
    </form>
  )
}
