import { buildApplication } from './build-application.ts'
import { stage } from './stage.ts'

await stage('Build', buildApplication)
