import { videoTime } from '../../browser/ads/AdPlay'
import { adSwitches, loadEnds } from '../../browser/ads/adSdk'
import { Choice, Switch } from '../controls'

const names = { splash: 'A splash ad', interstitial: 'An interstitial', rewarded: 'A rewarded video' }
const endNames = { ad: 'an ad', failure: 'a failure', timeout: 'a time-out, then an ad' }
const loadingTimes = [300, 1000, 4000, 20_000]
const videoTimes = [5, 30, 60]

/** What the ad company makes of each request. */
export function AdsSection() {
  return (
    <details>
      <summary>Ads</summary>
      {(Object.keys(names) as (keyof typeof names)[]).map((kind) => {
        const { loadingTime, loadEnd, playFails } = adSwitches[kind]
        const ends = loadEnds.filter((end) => end !== 'timeout' || kind === 'splash')
        return (
          <div key={kind}>
            <Choice
              setting={loadingTime}
              label={`${names[kind]} loads for`}
              options={loadingTimes.map((time) => [time, `${time / 1000} s`])}
            />
            <Choice
              setting={loadEnd}
              label={`${names[kind]} loads with`}
              options={ends.map((end) => [end, endNames[end]])}
            />
            <Switch setting={playFails} label={`${names[kind]} doesn't play`} />
          </div>
        )
      })}
      <Choice
        setting={videoTime}
        label="A video pays after"
        options={videoTimes.map((time) => [time, `${time} s`])}
      />
    </details>
  )
}
