import { resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import { findByMainScript } from './app/application.ts'

/** Starts an application: `node run.mjs main.cjs [arguments]`, in place of `electron . [arguments]`. */
process.argv.splice(1, 1)
const main = resolve(process.argv[1] ?? '.')
process.argv[1] = main // the shape that the real shell gives
findByMainScript(main)

await import('./register.ts')
const { runApplication } = await import('./app/run-application.ts')
await runApplication(pathToFileURL(main).href)
