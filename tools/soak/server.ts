import { startServer } from '../../server/app'

/** The server, in a process that can be killed. */
const { url } = await startServer({ port: 0, dataDir: process.argv[2]!, scene: 'empty' })
process.send!(url)
process.on('disconnect', () => process.exit())
