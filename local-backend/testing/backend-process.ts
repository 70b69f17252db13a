import { startBackend } from '../backend.ts'

// A backend that a test can kill. It tells its address to the test.
const { url } = await startBackend({ file: process.argv[2] ?? '' })
process.send?.(url)
