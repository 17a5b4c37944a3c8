/** The storage of a phone on which the owner of that number has signed in. It begins with the home page. */
export async function storageOfKnownPhone(port: number, number: string): Promise<Record<string, string>> {
  const deviceId = crypto.randomUUID().replaceAll('-', '')
  let token = ''
  const ask = async (method: string, path: string, body?: object) => {
    const reply = await fetch(`http://127.0.0.1:${port}${path}?deviceid=${deviceId}`, {
      method,
      headers: { Authorization: `Bearer ${token}` },
      body: body ? JSON.stringify(body) : null,
    })
    const { code, data, msg } = await reply.json()
    if (code !== 200) throw new Error(`${path}: ${msg}`)
    return data
  }
  const PhoneCode = await ask('POST', '/sms/login/send', { to: `+86${number}` })
  const [account] = await ask('POST', '/login/phone', { Phone: `+86${number}`, PhoneCode })
  token = account.Token
  const { me, ta, match } = await ask('GET', '/api/user/profile')
  const texts = {
    'host.phone/deviceid': deviceId,
    'mxlogin.store/mxMidLoginToken': token,
    'mxlogin.store/mxMidLoginAuthInfo': JSON.stringify(account),
    'user.store/user_info': JSON.stringify(me),
    'user.store/friend_info': JSON.stringify(ta),
    'user.store/match_info': JSON.stringify(match),
    'user.store/match_time': match.created_at,
  }
  return {
    ...Object.fromEntries(Object.entries(texts).map(([key, text]) => [key, JSON.stringify(text)])),
    'app_config/privacy_agree': 'true',
    'common.store/is_show_guide': 'false',
    'common.store/is_need_show_home_card_overlay_guide': 'false',
  }
}
