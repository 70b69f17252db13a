import { serveFolderCalls } from './run.ts'

serveFolderCalls(process.parentPort)
