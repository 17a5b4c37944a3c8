import { type FormEvent, useEffect, useState } from 'react'
import { routes } from '../../../shared/routes'
import type { HostLine } from '../panelChannel'
import { panel } from './panel'
import { AdsSection } from './sections/AdsSection'
import { AutoBookkeepingSection } from './sections/AutoBookkeepingSection'
import { ChatSection } from './sections/ChatSection'
import { ConnectionsSection } from './sections/ConnectionsSection'
import { ContentCheckSection } from './sections/ContentCheckSection'
import { DeviceSection } from './sections/DeviceSection'
import { FaultsSection } from './sections/FaultsSection'
import { HomeScreenSection } from './sections/HomeScreenSection'
import { LinksSection } from './sections/LinksSection'
import { MotionSection } from './sections/MotionSection'
import { OtherAppsSection } from './sections/OtherAppsSection'
import { PermissionsSection } from './sections/PermissionsSection'
import { PhoneSection } from './sections/PhoneSection'
import { PushSection } from './sections/PushSection'
import { ReportsSection } from './sections/ReportsSection'
import { SignInSection } from './sections/SignInSection'
import { StoreSection } from './sections/StoreSection'
import { UpgradeSection } from './sections/UpgradeSection'
import { UploadSection } from './sections/UploadSection'
import { WebSection } from './sections/WebSection'
import './HostPanel.css'

const mostLines = 200

/** Plays the outside world: what the phone says, and what happens around the app. */
export function HostPanel() {
  return (
    <>
      <h1>The phone around the app</h1>
      <p>It plays what lies outside the app: the phone itself, other apps, companies and shops.</p>
      <PhoneSection />
      <AutoBookkeepingSection />
      <OtherAppsSection />
      <HomeScreenSection />
      <PushSection />
      <SignInSection />
      <LinksSection />
      <PermissionsSection />
      <DeviceSection />
      <MotionSection />
      <UploadSection />
      <ContentCheckSection />
      <ChatSection />
      <StoreSection />
      <AdsSection />
      <UpgradeSection />
      <WebSection />
      <FaultsSection />
      <ConnectionsSection />
      <ReportsSection />
      <OpenLocation />
      <HostLog />
    </>
  )
}

function OpenLocation() {
  const [problem, setProblem] = useState('')
  const open = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault()
    const form = new FormData(event.currentTarget)
    const extra = String(form.get('extra')).trim()
    try {
      const location = String(form.get('location'))
      panel.send({ type: 'open', location, extra: extra ? JSON.parse(extra) : undefined })
      setProblem('')
    } catch {
      setProblem('The arguments are no JSON.')
    }
  }
  return (
    <form onSubmit={open}>
      <h2>Open a location</h2>
      <input name="location" list="locations" aria-label="Location" defaultValue="/bill" />
      <datalist id="locations">
        {Object.keys(routes).map((path) => (
          <option key={path} value={path} />
        ))}
      </datalist>
      <textarea
        name="extra"
        aria-label="Arguments"
        rows={2}
        placeholder='Arguments as JSON, such as {"tab": 4}'
      />
      <button type="submit">Open</button> <output>{problem}</output>
    </form>
  )
}

function HostLog() {
  const [lines, setLines] = useState<(HostLine & { number: number })[]>([])
  useEffect(() => {
    let number = 0
    return panel.onLine((line) => {
      number += 1
      const numbered = { ...line, number }
      setLines((old) => [numbered, ...old].slice(0, mostLines))
    })
  }, [])
  return (
    <section>
      <h2>Log of the phone</h2>
      <ol>
        {lines.map((line) => (
          <li key={line.number} data-severe={line.level >= 1000}>
            <time>{new Date(line.time).toLocaleTimeString()}</time> <b>{line.tag}</b> {line.message}
          </li>
        ))}
      </ol>
    </section>
  )
}
