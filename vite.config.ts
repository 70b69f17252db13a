import { fileURLToPath, pathToFileURL } from 'node:url'
import react from '@vitejs/plugin-react'
import { playwright } from '@vitest/browser-playwright'
import { defineConfig } from 'vitest/config'
import type { BrowserCommand } from 'vitest/node'
import { findChromium } from './tools/find-chromium.ts'
import { shippedFiles } from './tools/shipped-files.ts'
import { styles } from './tools/styles.ts'

type Media = {
  colorScheme?: 'light' | 'dark' | null
  reducedMotion?: 'reduce' | null
  forcedColors?: 'active' | null
  contrast?: 'more' | null
}
const media: BrowserCommand<[Media]> = ({ page }, options) => page.emulateMedia(options)

declare module 'vitest/browser' {
  interface BrowserCommands {
    media(options: Media): Promise<void>
  }
}

const standin = (name: string) => fileURLToPath(new URL(`dist/standin/${name}.mjs`, import.meta.url))
const outside = ['**/node_modules/**', 'dist/**']
// These use the shell, the links and the sockets of other systems.
if (process.platform === 'win32')
  outside.push('app/discord-presence*', 'shells/desktop/helpers/**', 'shells/**/{computer-journey,runner-helper}*')
/** Tests of what runs in the main process: they get the stand-in as `electron`. */
const DESKTOP = ['app/**/*.test.ts', 'shells/**/*.test.ts', 'desktop-standin/**/*.test.ts']

/** A busy machine fails no test: only what never comes does. */
const patience = {
  expect: { poll: { interval: 10, timeout: 20_000 } },
  testTimeout: 120_000,
  hookTimeout: 120_000,
}
const BROWSER_START_MS = 300_000

/** What a build can do without is there to be tested. */
const SETTINGS = { VITE_KLIPY_KEY: 'test', VITE_GIPHY_KEY: 'test', VITE_DISCORD_CLIENT_ID: 'test' }

const GRAMMARS =
  'bash css diff go html javascript json jsx kotlin markdown python rust sql swift toml tsx typescript yaml'.split(' ')

export default defineConfig({
  plugins: [styles(), react(), shippedFiles()],
  server: { hmr: false }, // its error window would lie over the tests
  optimizeDeps: {
    entries: ['src/**/*.{ts,tsx}'],
    // Named here, so that a test that is the first to load one doesn't reload the page under the others.
    include: [
      'react',
      'react/jsx-runtime',
      'react/jsx-dev-runtime',
      'react-dom',
      'react-dom/client',
      'zod',
      '@stylexjs/stylex',
      '@tanstack/react-router',
      'motion/react',
      'motion/react-m',
      '@cfworker/json-schema',
      'streamdown/core',
      'remark-breaks',
      'shiki/core',
      'shiki/engine/javascript',
      ...GRAMMARS.map(name => `@shikijs/langs/${name}`),
      'mdast-util-from-markdown',
      'mdast-util-gfm',
      'micromark-extension-cjk-friendly',
      'micromark-extension-gfm',
      'read-excel-file/web-worker',
      'lowlight',
      'frimousse',
      'react-pdf',
      'mammoth',
      'papaparse',
      '@tanstack/charts',
      '@tanstack/charts/react/tooltip',
      '@tanstack/charts/scales/band',
      '@tanstack/charts/scales/linear',
      '@tanstack/charts/scales/ordinal',
      '@tanstack/charts/scales/point',
      'd3-scale',
      '@tanstack/charts/tooltip',
      '@xyflow/react',
      '@tisoap/react-flow-smart-edge',
      '@dagrejs/dagre',
      '@tiptap/core',
      '@tiptap/react',
      '@tiptap/extension-collaboration',
      '@tiptap/extension-collaboration-caret',
      '@tiptap/extension-image',
      '@tiptap/extension-list',
      '@tiptap/extension-paragraph',
      '@tiptap/extension-table',
      '@tiptap/markdown',
      '@tiptap/starter-kit',
      '@tiptap/y-tiptap',
      'lib0/buffer',
      'lib0/decoding',
      'lib0/encoding',
      'y-protocols/awareness',
      'y-protocols/sync',
      'yjs',
      '@sentry/electron/renderer',
      'axe-core',
      'posthog-js/dist/module.no-external',
      'posthog-js/dist/posthog-recorder',
    ],
  },
  test: {
    browser: { connectTimeout: BROWSER_START_MS }, // of all projects together
    projects: [
      {
        test: {
          ...patience,
          name: 'node',
          isolate: false, // loading modules anew for each file takes longer than all the tests
          setupFiles: 'tools/shared-worker.ts',
          include: ['**/*.test.ts'],
          exclude: [...outside, ...DESKTOP, 'tests/**'],
        },
      },
      {
        resolve: { alias: [{ find: /^electron$/, replacement: standin('index') }] },
        test: {
          ...patience,
          name: 'desktop',
          include: DESKTOP,
          exclude: outside,
          globalSetup: 'tools/standin.ts',
          // Packages that import `electron` themselves must get the same stand-in as our files.
          execArgv: ['--import', pathToFileURL(standin('register')).href],
          server: { deps: { external: [/\/dist\/standin\//] } },
        },
      },
      {
        extends: true,
        test: {
          ...patience,
          name: 'page',
          setupFiles: 'tools/shared-browser.ts',
          env: SETTINGS,
          include: ['{src,realtime}/**/*.test.tsx'],
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            commands: { media },
            provider: playwright({ launchOptions: { executablePath: findChromium() } }),
            instances: [{ browser: 'chromium' }],
          },
        },
      },
      {
        test: {
          ...patience,
          name: 'journeys',
          include: ['tests/**/*.test.ts'],
          maxWorkers: 4, // each starts whole applications
        },
      },
    ],
  },
})
