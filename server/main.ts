import { parseArgs } from 'node:util'
import { checkPort, startServer } from './app'
import { CannotStart } from './base/cannotStart'
import { isScene, sceneNames } from './seed'

/** Each setting is an option, or else an environment variable: --port or TESSALY_PORT. */
function settings() {
  const env = (name: string) => process.env[`TESSALY_${name}`] || undefined
  try {
    return parseArgs({
      options: {
        port: { type: 'string', default: env('PORT') ?? '4100' },
        data: { type: 'string', default: env('DATA') },
        scene: { type: 'string', default: env('SCENE') ?? 'friends' },
        fresh: { type: 'boolean', default: env('FRESH') === '1' },
        dev: { type: 'boolean', default: env('DEV') === '1' },
      },
    }).values
  } catch {
    throw new CannotStart(
      '看不懂这些选项。写法如 npm start -- --port 5000，可用：--port 端口、--data 文件夹、--scene 场景、--fresh、--dev。',
    )
  }
}

try {
  const { port, scene, fresh, dev, data } = settings()
  // What a changed scene fills anew in development is nobody's own.
  const dataDir = data ?? (dev ? 'data/dev' : 'data')
  if (!/^\d{1,5}$/.test(port) || Number(port) > 65535) {
    throw new CannotStart(`端口“${port}”无效，请给出 0 到 65535 之间的整数。`)
  }
  if (!isScene(scene)) throw new CannotStart(`没有“${scene}”这个场景。可选：${sceneNames.join('、')}。`)
  // A server that runs already goes on serving what was built for it.
  await checkPort(Number(port))
  if (!dev) (await import('../tools/build')).buildWhenStale()
  const server = await startServer({ port: Number(port), dataDir, scene, fresh, dev, log: true })
  console.log(`Tessaly 已启动：${server.url}`)
  setInterval(() => {
    if (server.hasData()) return
    console.error(`数据文件夹 ${dataDir} 已被删除或移走，Tessaly 已停止，以免新消息丢失。`)
    process.exit(1)
  }, 1000)
  for (const signal of ['SIGINT', 'SIGTERM'] as const) {
    process.once(signal, () => void server.close().then(() => process.exit(0)))
  }
} catch (error) {
  console.error(error instanceof CannotStart ? error.message : error)
  process.exit(1)
}
