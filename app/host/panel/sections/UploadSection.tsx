import type { FormEvent } from 'react'
import { useObservable } from '../../../ui/useObservable'
import { everySecondFails, uploadFailure, withoutCredentials } from '../../browser/objectStorage'
import { lastUpload } from '../../panelChannel'
import { Choice, Switch } from '../controls'
import { panel } from '../panel'

const failures = [
  ['no', 'with its address'],
  ['half', 'half way'],
  ['400 ExpiredToken', 'with 400 ExpiredToken'],
  ['403 AccessDenied', 'with 403 AccessDenied'],
  ['403 SignatureDoesNotMatch', 'with 403 SignatureDoesNotMatch'],
  ['500 Unheard', 'with 500 and an unknown code'],
] as const

export function UploadSection() {
  const result = useObservable(lastUpload)
  const upload = async (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault()
    const form = new FormData(event.currentTarget)
    const file = form.get('file')
    if (!(file instanceof File) || !file.name) return
    lastUpload.value = '…'
    // A copy: the app's window has no access to what was chosen in this one.
    const copy = new File([await file.arrayBuffer()], file.name, { type: file.type })
    panel.send({
      type: 'upload',
      file: copy,
      kind: String(form.get('kind')),
      subDirectory: String(form.get('folder')),
    })
  }
  return (
    <details>
      <summary>Uploads</summary>
      <Choice setting={uploadFailure} label="An upload ends" options={failures} />
      <Switch setting={everySecondFails} label="Every second upload fails" />
      <Switch setting={withoutCredentials} label="The phone gets no credentials" />
      <form onSubmit={upload}>
        <input name="file" type="file" aria-label="File" />
        <label>
          Kind
          <select name="kind">
            {['image', 'audio', 'video', 'zip', 'other'].map((kind) => (
              <option key={kind}>{kind}</option>
            ))}
          </select>
        </label>
        <label>
          Folder
          <select name="folder">
            <option value="">that of the kind</option>
            <option>avatar</option>
          </select>
        </label>
        <button type="submit">Upload</button>{' '}
        <output>{result.startsWith('http') ? <a href={result}>{result}</a> : result}</output>
      </form>
    </details>
  )
}
