const marks: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' }

export const escaped = (text: string) => text.replace(/[&<>"']/g, (mark) => marks[mark]!)

/** A plain page to read, without script. */
export const page = (title: string, body: string) => `<!doctype html>
<html lang="zh-CN">
  <meta charset="utf-8">
  <meta name="viewport" content="width=device-width, initial-scale=1">
  <title>${escaped(title)}</title>
  <style>
    body { max-width: 40em; margin: 0 auto; padding: 24px 20px 48px; color: #1f2329; background: #fff;
      font: 16px/1.75 system-ui, 'PingFang SC', 'Microsoft YaHei', 'Noto Sans CJK SC', sans-serif }
    h1 { font-size: 22px; margin: 0 0 4px }
    h2 { font-size: 17px; margin: 28px 0 4px }
    p, ul { margin: 8px 0 }
    ul { padding-left: 1.4em }
    small { color: #8a9099 }
    a { color: #2f61ec }
  </style>
  <h1>${escaped(title)}</h1>
  ${body}
</html>
`
