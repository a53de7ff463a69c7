import { startServer } from '../../server/app'

/** The server, in a process that can be killed. */
const [port, dataDir] = process.argv.slice(2)
const { url } = await startServer({ port: Number(port), dataDir: dataDir!, scene: 'empty' })
process.send!(url)
process.on('disconnect', () => process.exit())
