const SHOWN = 10

/** What a native module offers, for developers; without one, why that may be. */
export function describePlugin(plugin: unknown): string {
  if (!plugin) {
    return [
      '原生插件加载失败。可能的原因:',
      '1. 未在自定义基座中运行',
      '2. 原生插件未正确集成',
      '3. 当前平台不支持该插件',
    ].join('\n')
  }
  const kind = `原生插件加载成功。插件类型: ${typeof plugin}`
  const names = Object.entries(plugin).flatMap(([name, member]) =>
    typeof member === 'function' ? [name] : [],
  )
  if (!names.length) return kind
  const more = names.length > SHOWN ? ` 等${names.length}个方法` : ''
  return `${kind}\n\n可用方法: ${names.slice(0, SHOWN).join(', ')}${more}`
}
