import react from '@vitejs/plugin-react'
import { chromium } from 'playwright-core'
import { build, preview } from 'vite'
import { requireChromium } from './chromium.ts'
import { styles } from './styles.ts'

// `npm run bench -- records` measures the files whose path holds "records".
const only = process.argv[2] ?? ''
const outDir = 'dist/bench'
const shared = { configFile: false, logLevel: 'warn' } as const

await build({
  ...shared,
  plugins: [styles(), react()],
  build: { outDir, target: 'chrome140', rolldownOptions: { input: 'tools/bench/index.html' } },
})
const server = await preview({ ...shared, build: { outDir }, preview: { port: 0, host: '127.0.0.1' } })
const browser = await chromium.launch({ executablePath: requireChromium() })
const page = await browser.newPage()
await page.goto(`${server.resolvedUrls?.local[0] ?? ''}tools/bench/index.html`)

for (const file of await page.evaluate(() => benchFiles)) {
  if (!file.includes(only)) continue
  await page.reload() // what one file leaves behind must not slow the next
  for (const bench of await page.evaluate(path => runBenches(path), file)) {
    const { name, atMost } = bench
    const isDistance = 'px' in bench
    const value = isDistance ? bench.px : bench.ms / bench.baselineMs
    const measured = `${value.toFixed(isDistance ? 0 : 2).padStart(6)} ${isDistance ? 'px' : '× '} ${name}`
    const times = isDistance ? '' : ` (${bench.ms.toFixed(2)} ms against ${bench.baselineMs.toFixed(2)})`
    console.log(`${measured}${times}${value <= atMost ? '' : `  more than ${atMost}`}`)
  }
}
await browser.close()
await server.close()
