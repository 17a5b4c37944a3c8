import { carrierFailure, simNumber } from '../../browser/carrierLogin'
import { outsideLoginFailure } from '../../browser/outsideLogin'
import { TextField } from '../controls'

/** Who else can say who somebody is: other apps, and the carrier of the phone's SIM card. */
export function SignInSection() {
  return (
    <details>
      <summary>Signing in</summary>
      <TextField setting={simNumber} label="Number of the SIM card" placeholder="no card" />
      <TextField setting={carrierFailure} label="One-tap sign-in fails with" placeholder="it works" />
      <TextField
        setting={outsideLoginFailure}
        label="WeChat and QQ refuse the sign-in with"
        placeholder="they don't"
      />
    </details>
  )
}
