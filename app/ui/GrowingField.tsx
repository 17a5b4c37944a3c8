import { type ComponentProps, useImperativeHandle, useLayoutEffect, useRef } from 'react'
import { classes } from './classes'
import styles from './GrowingField.module.css'

/** As high as its text, within what its style sheet allows. */
export function GrowingField({ ref, className, ...props }: ComponentProps<'textarea'>) {
  const field = useRef<HTMLTextAreaElement>(null)
  useImperativeHandle(ref, () => field.current as HTMLTextAreaElement, [])
  // biome-ignore lint/correctness/useExhaustiveDependencies: with the text its height changes
  useLayoutEffect(() => {
    // iPhones know `field-sizing` since iOS 26.2.
    if (field.current && !CSS.supports('field-sizing', 'content')) fitToText(field.current)
  }, [props.value])
  return <textarea ref={field} className={classes(styles.field, className)} {...props} />
}

function fitToText(field: HTMLTextAreaElement): void {
  field.style.height = 'auto'
  field.style.height = `${field.scrollHeight + field.offsetHeight - field.clientHeight}px`
}
