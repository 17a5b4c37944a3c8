/** Above the columns of a calendar. */
export function WeekdayNames({ className }: { className: string }) {
  return [...'一二三四五六日'].map((weekday) => (
    <span key={weekday} className={className}>
      {weekday}
    </span>
  ))
}
