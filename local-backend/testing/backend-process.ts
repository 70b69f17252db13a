import { startBackend } from '../backend.ts'

// A backend that a test can kill. It tells its address to the test.
const [, , file = '', port = 0] = process.argv
const { url } = await startBackend({ file, port: Number(port) })
process.send?.(url)
