import { type ChangeEvent, type FormEvent, useState } from 'react'
import { useObservable } from '../../../ui/useObservable'
import { writeFile } from '../../browser/files'
import { heldLink } from '../../browser/links'
import { panel } from '../panel'

const examples = {
  'Report tab': 'fenmo://home?tab=3',
  Bill: 'fenmo://bill_detail?id=1',
  'New bill':
    'fenmo://autosave?money=12.5&type=0&amountType=%E9%A4%90%E9%A5%AE&amountTypeId=1&remark=%E5%8D%88%E9%A5%AD',
  'Widget, new bill': 'fenmo://appwidget?typeId=1&typeName=%E9%A4%90%E9%A5%AE&flowType=expense',
  Widget: 'fenmo://appwidget?widgetId=1&size=middle',
}

/** Links and files with which other apps open this one. */
export function LinksSection() {
  const [link, setLink] = useState(examples['Report tab'])
  const held = useObservable(heldLink)
  const open = (event: FormEvent) => {
    event.preventDefault()
    panel.send({ type: 'link', link })
  }
  const share = async ({ target }: ChangeEvent<HTMLInputElement>) => {
    const [file] = target.files ?? []
    if (!file) return
    const address = `content://host.panel/${Date.now()}/${encodeURIComponent(file.name)}`
    await writeFile(address, file)
    setLink(address)
    panel.send({ type: 'link', link: address })
  }
  return (
    <details>
      <summary>Links from outside</summary>
      <form onSubmit={open}>
        <p>
          {Object.entries(examples).map(([name, example]) => (
            <button key={name} type="button" onClick={() => setLink(example)}>
              {name}
            </button>
          ))}
        </p>
        <textarea aria-label="Link" value={link} rows={3} onChange={(event) => setLink(event.target.value)} />
        <button type="submit">Open the app with it</button>
        <button
          type="button"
          onClick={() => {
            heldLink.value = link
          }}
        >
          Hold for the next start
        </button>
        {held && <p>The next start opens {held}</p>}
      </form>
      <label>
        Share a file
        <input type="file" onChange={share} />
      </label>
    </details>
  )
}
