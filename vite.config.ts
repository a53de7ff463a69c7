import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'
import { appFiles } from './tools/vite/appFiles.ts'
import { callSite } from './tools/vite/callSite.ts'
import { compileEarly } from './tools/vite/compileEarly.ts'
import { compress } from './tools/vite/compress.ts'
import { iconSprite } from './tools/vite/iconSprite.ts'
import { pages } from './tools/vite/pages.ts'
import { regions } from './tools/vite/regions.ts'
import { vantStyles } from './tools/vite/vantStyles.ts'
import { whole } from './tools/vite/whole.ts'

const src = fileURLToPath(new URL('./src', import.meta.url))

export default defineConfig({
  plugins: [
    appFiles(src),
    callSite(src),
    vue(),
    vantStyles(),
    pages(src),
    iconSprite(),
    regions(),
    compileEarly(),
    compress(),
    whole(),
  ],
  resolve: { alias: { '@': src } },
  optimizeDeps: { entries: ['index.html', 'src/**/*.vue'] },
  build: {
    target: 'es2022',
    outDir: 'dist',
    // Routes load their pages one by one, also those that came with the app.
    rolldownOptions: {
      checks: { ineffectiveDynamicImport: false, pluginTimings: false },
      output: {
        // On a bad line many small files take longer than a few large ones. What comes before the first list stays by
        // itself, and nobody waits for more than it takes to chat or to sign in, which come next.
        codeSplitting: {
          groups: [
            { name: 'first', tags: ['$initial'] },
            { name: 'soon', test: /src\/(host\/(sms|keys|focus)|store\/receipts)\.ts/ },
            { name: 'common', minShareCount: 32 },
            { name: 'chat', test: 'ConversationPage.vue' },
            { name: 'login', test: 'LoginPage.vue' },
            { name: 'shared', test: /src\/(?!pages)|node_modules/, minShareCount: 2 },
            { name: (id) => /src\/pages\/(\w+)\//.exec(id)?.[1] ?? null },
          ],
        },
      },
    },
  },
})
