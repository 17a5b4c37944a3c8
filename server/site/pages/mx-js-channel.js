/**
 * A page that includes this script can talk to the app that shows it:
 *
 *   MxJsChannel.postMessage(JSON.stringify({ type: 'getUserToken', params: {}, callback: 'onToken' }))
 *   function onToken({ data }) {}
 *
 * It also tells the app what the web view of a phone sees by itself: links, console lines and where the page is.
 */
;(() => {
  const app = window.parent
  if (app === window) return
  const tell = (event) => app.postMessage({ webView: event }, '*')

  /** The functions that this page has named for an answer. Nothing else is called from outside. */
  const named = new Set()
  window.MxJsChannel = {
    postMessage(text) {
      try {
        named.add(JSON.parse(text).callback)
      } catch {
        // The app says what it thinks of it.
      }
      tell({ kind: 'message', text: String(text) })
    },
  }

  for (const level of ['debug', 'log', 'info', 'warn', 'error']) {
    const write = console[level]
    console[level] = (...values) => {
      write.apply(console, values)
      tell({ kind: 'console', level, message: values.map(String).join(' ') })
    }
  }

  document.addEventListener('click', (event) => {
    const link = event.target.closest('a[href]')
    if (!link || event.defaultPrevented) return
    event.preventDefault()
    tell({ kind: 'link', address: link.href })
  })

  const tellPlace = () => tell({ kind: 'place', address: location.href })
  addEventListener('hashchange', tellPlace)
  tellPlace()

  addEventListener('message', ({ source, data }) => {
    // Only the app can frame this page, so what is above it is the app.
    if (source !== app || typeof data?.callback !== 'string' || !named.has(data.callback)) return
    const path = data.callback.split('.')
    const name = path.pop()
    const owner = path.reduce((place, key) => place?.[key], window)
    owner?.[name]?.(JSON.parse(data.reply))
  })
})()
