import { contentCheckAnswer, contentScore } from '../../browser/contentCheck'
import { Choice, TextField } from '../controls'

const answers = [
  ['score', 'gives this score'],
  ['no score', 'gives no score'],
  ['no map', 'something else'],
  ['error', 'fails'],
] as const

/** Judges the content of new avatars. */
export function ContentCheckSection() {
  return (
    <details>
      <summary>Judge of new avatars</summary>
      <Choice setting={contentCheckAnswer} label="Check of new avatars" options={answers} />
      <TextField setting={contentScore} label="Score (refused from 91 on)" />
    </details>
  )
}
