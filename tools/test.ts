import { spawn } from 'node:child_process'
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { join, relative } from 'node:path'
import { buildApplication } from './build-application.ts'
import { requireChromium } from './chromium.ts'
import { stage } from './stage.ts'

type Report = {
  testResults: { name: string; status: string; assertionResults: { status: string; fullName: string }[] }[]
}

/**
 * Now and then a browser dies, which takes the rest of its run along, or answers a moment later than a test looks. So
 * often those files run again, by themselves and with nothing left over from before.
 */
const MORE_LOOKS = 2

let passed = 0
/** Named again at the end, where nobody has to search for them. */
const failures: string[] = []
/** Files with a test that failed at first: on a busy machine that is no fault, but each time it is one. */
const lookedAgain = new Set<string>()
const reports = mkdtempSync(join('node_modules', '.reports-')) // Windows' shell would split a path with a space
process.once('exit', () => rmSync(reports, { recursive: true, force: true }))

requireChromium()
await Promise.all([
  stage('Types and lint', () => check('oxlint', ['--quiet'])),
  stage('Format', () => check('oxfmt', ['--check'])),
  stage('Build', buildApplication),
])
await stage('Tests in Node', () => runTests(['node', 'desktop']))
await stage('Tests in the browser', () => runTests(['page']))
await stage('Journeys through the application', () => runTests(['journeys']))

if (lookedAgain.size > 0) console.log(`Needed a second look: ${[...lookedAgain].join(', ')}`)
for (const failure of failures) console.log(`Failed: ${failure}`)
console.log(`${passed} passed, ${failures.length} failed`)
process.exitCode = failures.length > 0 ? 1 : 0

async function check(tool: string, args: string[]) {
  const code = await run(tool, args)
  if (code === 0) passed += 1
  else failures.push([tool, ...args].join(' '))
}

async function runTests(projects: string[], files: string[] = [], moreLooks = MORE_LOOKS): Promise<void> {
  const file = join(reports, `${projects.join('-')}-${moreLooks}.json`)
  const chosen = projects.flatMap(name => ['--project', name])
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile=${file}`]
  const code = await run('vitest', ['run', ...files, ...chosen, ...reporters])
  const report: Partial<Report> = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {}
  const { testResults = [] } = report
  const again = moreLooks > 0 ? testResults.filter(one => one.status === 'failed' || isUnfinished(one)) : []
  const failedBefore = failures.length
  for (const result of testResults.filter(one => !again.includes(one))) {
    for (const { status, fullName } of result.assertionResults) {
      if (status === 'passed') passed += 1
      if (status === 'failed') failures.push(`${relative('.', result.name)}: ${fullName}`)
    }
  }
  if (again.length > 0) {
    const names = again.map(({ name }) => relative('.', name))
    console.log(`Once more: ${names.join(', ')}`)
    for (const name of names) lookedAgain.add(name)
    return runTests(projects, names, moreLooks - 1)
  }
  // A file that can't be loaded, or an error outside a test, fails the run without a failed test.
  if (failures.length === failedBefore && code !== 0)
    failures.push(`${projects.join(', ')}: an error outside the tests`)
}

function isUnfinished({ status, assertionResults }: Report['testResults'][number]): boolean {
  return (
    status !== 'failed' && (assertionResults.length === 0 || assertionResults.some(test => test.status === 'pending'))
  )
}

function run(tool: string, args: string[]): Promise<number> {
  const shell = process.platform === 'win32'
  const env = { ...process.env, NODE_ENV: 'test' } // the build has left "production" there
  return new Promise(done => {
    spawn(join('node_modules', '.bin', shell ? `${tool}.cmd` : tool), args, { stdio: 'inherit', shell, env })
      .once('error', () => done(1))
      .once('exit', code => done(code ?? 1))
  })
}
