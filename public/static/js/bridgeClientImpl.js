// Loaded by web apps that run inside the app: `__cv_bridge_.call('toast', '你好')` asks it for something,
// `__cv_bridge_.register('ready', …)` hears what it tells.
;(() => {
  const callbackMap = new Map()
  const eventListeners = new Map()
  let requestId = 0

  globalThis.__cv_bridge_ = {
    call(handlerName, args, callback) {
      let id = 0
      if (typeof callback === 'function') {
        id = requestId++
        // The first of them has the number 0, which calls without a callback carry too.
        callbackMap.set(id, { handlerName, callback })
      }
      const request = { type: 'cv-op-request', requestId: id, appUrl: location.href, handlerName, args }
      parent.postMessage({ obj: JSON.stringify(request) }, '*')
    },

    register: (event, callback) => void eventListeners.set(event, callback),
  }

  globalThis.__messageFromUni = (text) => {
    let message
    try {
      message = JSON.parse(text)
    } catch (error) {
      return console.error('parse ws data error', error)
    }
    const { type, handlerName, requestId: id, args } = message
    if (type === 'cv-op-event') eventListeners.get(handlerName)?.(args)
    if (type !== 'cv-op-response') return
    const waiting = callbackMap.get(id)
    if (waiting?.handlerName !== handlerName) return
    callbackMap.delete(id)
    waiting.callback(args)
  }

  // Where the app can't run script in this page, its words come as messages of the window, and the title goes so.
  addEventListener('message', ({ source, data }) => {
    if (source === parent && typeof data?.obj === 'string') globalThis.__messageFromUni(data.obj)
  })
  const tellTitle = () => parent.postMessage({ title: document.title }, '*')
  addEventListener('load', () => {
    tellTitle()
    const title = document.querySelector('title')
    if (title) new MutationObserver(tellTitle).observe(title, { childList: true })
  })
  console.log('bridgeClientImpl init')
})()
