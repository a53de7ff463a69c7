import { createApp } from 'vue'
import App from './App.vue'
import { application } from './app/application'
import { startApp } from './app/start'
import { pageHelpers } from './app/pageHelpers'
import { Config } from './base/config'
import { logAt } from './base/log'
import { setLanguage } from './base/texts'
import { startPhone } from './host/start'
import { loadPage } from './pages'
import './theme.css'

async function main() {
  const [free] = await Promise.all([startPhone(), setLanguage(Config.LANGUAGE)])
  const app = createApp(free ? App : (await import('./host/shell/PhoneTaken.vue')).default)
  app.config.errorHandler = (error, _, info) => logAt('error', __AT__, `页面出错 (${info}):`, error)
  app.use(pageHelpers)
  app.config.globalProperties.$app = application
  if (free) startApp(loadPage)
  app.mount('#app')
}

main()
