/** What a page can ask of the app, with parameters to start from. */
const messages = {
  getUserToken: {},
  getHttpBaseUrl: {},
  getExtryData: {},
  getDeviceInfo: {},
  judgeVersion: { version: '1.12.3' },
  getClipboard: {},
  setClipboard: { text: '来自网页的文字', successMsg: '复制成功' },
  showToast: { text: '你好，啾朵' },
  errorToast: { msg: '出了点小问题' },
  showLoading: {},
  dismissLoading: {},
  showKeyboard: {},
  selectImage: {},
  setImage: {},
  saveImgByScreenshot: {},
  checklocationPermission: {},
  requestlocationPermission: {},
  checkPushSwitchState: { curDayStatus: 0 },
  requestPermission: {},
  toAdWatch: {},
  pointTaskTodo: { redirect: 3, from: 'daily' },
  toPointTaskHelper: {},
  toPointDetailPage: {},
  toActivityCommitRecordPage: { dataList: [] },
  toAIChatPage: {},
  toWebUrl: { url: `${location.origin}/tumo_app/index.html?a=1&b=2#/x` },
  launchOutApp: { url: 'weixin://dl/chat' },
  mxLog: { msg: '来自网页的一行日志' },
  appAnalysisTrack: { event: 'web_page_ck', args: { from: '网页' } },
  appAnalysisReport: { event: 'Web.Page', args: { from: '网页' } },
  push: { path: '/bill' },
  go: { path: '/home' },
  pop: {},
  exit: {},
}

document.getElementById('address').textContent = location.href
addEventListener('hashchange', () => {
  document.getElementById('address').textContent = location.href
})
document.getElementById('pay').href = `http://pay.${location.host}/pay.html`

/** The functions that take the replies, by message. */
const onReply = {}

function send(type, params) {
  window.MxJsChannel?.postMessage(JSON.stringify({ type, params, callback: `onReply.${type}` }))
}

for (const [type, params] of Object.entries(messages)) {
  const card = document.createElement('form')
  card.className = 'card'
  const output = document.createElement('output')
  output.setAttribute('aria-label', `${type} 的回复`)
  const button = document.createElement('button')
  button.textContent = type
  const text = document.createElement('textarea')
  if (Object.keys(params).length > 0) {
    text.value = JSON.stringify(params, null, 1)
    text.rows = text.value.split('\n').length
    text.setAttribute('aria-label', `${type} 的参数`)
    card.append(text)
  }
  card.append(button, output)

  onReply[type] = (reply) => {
    output.textContent = JSON.stringify(reply)
  }
  card.addEventListener('submit', (event) => {
    event.preventDefault()
    output.textContent = window.MxJsChannel ? '已发送' : '只有在啾朵口袋里打开，才能收到回复'
    send(type, text.value ? JSON.parse(text.value) : {})
    // While the app shows that it loads, nothing of this page can be tapped.
    if (type === 'showLoading') setTimeout(() => send('dismissLoading', {}), 1500)
  })
  document.getElementById('messages').append(card)
}
window.onReply = onReply
