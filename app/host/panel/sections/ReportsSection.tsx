import { useObservable } from '../../../ui/useObservable'
import { lastReports } from '../../browser/reports'

/** What the app has told the people who run it: events, errors and crashes. */
export function ReportsSection() {
  const lines = useObservable(lastReports).split('\n').filter(Boolean)
  return (
    <details>
      <summary>What the app has reported</summary>
      <ol>
        {lines.map((line) => (
          <li key={line}>{line}</li>
        ))}
      </ol>
      {lines.length === 0 && <p>Nothing yet.</p>}
    </details>
  )
}
