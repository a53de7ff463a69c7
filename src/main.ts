// The phone starts while the rest of the app is still run.
import { phoneStarted } from './host/start'
import { createApp } from 'vue'
import App from './App.vue'
import { application } from './app/application'
import { startApp } from './app/start'
import { pageHelpers } from './app/pageHelpers'
import { Config } from './base/config'
import { logAt } from './base/log'
import { setLanguage } from './base/texts'
import { loadPage } from './pages'
import './theme.css'

async function main() {
  const [phone] = await Promise.all([phoneStarted, setLanguage(Config.LANGUAGE)])
  if (phone !== 'on') {
    const { default: PhoneClosed } = await import('./host/shell/PhoneClosed.vue')
    return createApp(PhoneClosed, { why: phone }).mount('#app')
  }
  const app = createApp(App)
  app.config.errorHandler = (error, _, info) => logAt('error', __AT__, `页面出错 (${info}):`, error)
  app.use(pageHelpers)
  app.config.globalProperties.$app = application
  startApp(loadPage)
  app.mount('#app')
}

main()
