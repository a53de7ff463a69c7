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
      // What a page brings runs as soon as it opens. With this browsers compile it while it loads.
      output: { postBanner: ({ isEntry }) => (isEntry ? '' : '//# allFunctionsCalledOnLoad') },
    },
  },
})
