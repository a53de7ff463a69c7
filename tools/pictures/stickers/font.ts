import { readFileSync } from 'node:fs'

const folder = new URL('../../../node_modules/@fontsource/zcool-kuaile/', import.meta.url)

/** The captions' font as styles of a page that can't read files. */
export const stickerFont = () =>
  readFileSync(new URL('400.css', folder), 'utf8').replace(
    /url\(\.\/(files\/[^)]+\.woff2)\) format\('woff2'\), url\([^)]+\) format\('woff'\)/g,
    (_, file: string) =>
      `url(data:font/woff2;base64,${readFileSync(new URL(file, folder)).toString('base64')})`,
  )
