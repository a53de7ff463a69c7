import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'
import { callSite } from './tools/vite/callSite.ts'
import { compress } from './tools/vite/compress.ts'
import { iconSprite } from './tools/vite/iconSprite.ts'
import { pages } from './tools/vite/pages.ts'
import { regions } from './tools/vite/regions.ts'
import { vantStyles } from './tools/vite/vantStyles.ts'
import { whole } from './tools/vite/whole.ts'

const src = fileURLToPath(new URL('./src', import.meta.url))

export default defineConfig({
  plugins: [callSite(src), vue(), vantStyles(), pages(src), iconSprite(), regions(), compress(), whole()],
  resolve: { alias: { '@': src } },
  optimizeDeps: { entries: ['index.html', 'src/**/*.vue'] },
  build: {
    target: 'es2022',
    outDir: 'dist',
    modulePreload: { polyfill: false },
    // Routes load their pages one by one, also those that came with the app.
    rolldownOptions: {
      checks: { ineffectiveDynamicImport: false, pluginTimings: false },
      output: {
        // What a page brings runs as soon as it opens. With this browsers compile it while it loads.
        postBanner: ({ isEntry }) => (isEntry ? '' : '//# allFunctionsCalledOnLoad'),
        // On a bad line many small files take longer than a few large ones: what most pages share is one, and so is
        // the chat, which nearly everybody opens first. What comes before the first list stays out of both.
        codeSplitting: {
          groups: [
            { name: 'first', tags: ['$initial'] },
            { name: 'sms', test: 'src/host/sms.ts' },
            { name: 'common', minShareCount: 32 },
            { name: 'chat', test: 'ConversationPage.vue' },
          ],
        },
      },
    },
  },
})
