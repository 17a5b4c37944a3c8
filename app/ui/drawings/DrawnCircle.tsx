import styles from './DrawnCircle.module.css'

/** Somebody circles a choice with a pen: it draws itself once. */
export function DrawnCircle({ size }: { size: number }) {
  return (
    <svg className={styles.circle} width={size} height={size} viewBox="0 0 100 100" aria-hidden>
      <path
        pathLength={1}
        d="M63 7C38 1 10 17 6 45c-4 29 17 49 43 49 27 0 46-19 45-46C93 22 72 5 45 8 33 9 23 14 16 22"
      />
    </svg>
  )
}
