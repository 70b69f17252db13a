import { transformAsync } from '@babel/core'
import { posix } from 'node:path'
import stylex, { type Rule } from '@stylexjs/babel-plugin'
import { transform as minify } from 'lightningcss'
import type { Plugin } from 'vite'

const BEFORE = ['ui-sdk', 'theme', 'base', 'priority1', 'components']
const DESIGN = /\/src\/design\//

/** Compiles StyleX: rules of src/design/ go to the layer `marrowind`, all others to `marrowind.screens` above it. */
export function styles(): Plugin {
  const files = new Map<string, Rule[]>()
  let version = 0
  let served = false

  const layer = (design: boolean, useLayers: object) => {
    const rules = [...files].filter(([file]) => DESIGN.test(file) === design).flatMap(([, list]) => list)
    const free = rules.filter(([, , priority]) => priority === 0) // keyframes and registered properties: no layer
    const layered = rules.filter(rule => !free.includes(rule))
    return stylex.processStylexRules(free, false) + stylex.processStylexRules(layered, { useLayers } as never)
  }
  const css = () => {
    const text =
      layer(true, { before: BEFORE, after: ['marrowind.screens'], prefix: 'marrowind' }) +
      layer(false, { prefix: 'marrowind.screens' })
    const code = Buffer.from(text)
    return minify({ filename: 'styles.css', code, minify: !served, targets: { chrome: 140 << 16 } }).code
  }

  return {
    name: 'styles',
    enforce: 'pre',
    configResolved(config) {
      served = config.command === 'serve'
    },
    transform: {
      filter: { id: /\.tsx?$/, code: '@stylexjs/stylex' },
      async handler(code, file) {
        const options = {
          dev: false,
          treeshakeCompensation: true,
          styleResolution: 'application-order',
          unstable_moduleResolution: { type: 'commonJS', rootDir: process.cwd() },
        }
        const out = await transformAsync(code, {
          filename: file,
          babelrc: false,
          configFile: false,
          sourceMaps: true,
          parserOpts: { plugins: ['typescript', 'jsx'] },
          plugins: [stylex.withOptions(options as never)],
        })
        let text = out!.code!
        let rules = (out!.metadata as unknown as { stylex: Rule[] }).stylex
        if (!DESIGN.test(file)) {
          // Own class names: else an equal rule here would lift the design system's class into the upper layer.
          const own = new Set(rules.filter(([name, { ltr }]) => ltr.includes(`.${name}`)).map(([name]) => name))
          const rename = (text: string) => text.replace(/\bx[0-9a-z]+\b/g, name => (own.has(name) ? `s${name}` : name))
          text = rename(text)
          rules = rules.map(
            ([name, { ltr, rtl }, priority]) =>
              [rename(name), { ltr: rename(ltr), rtl: rtl && rename(rtl) }, priority] as Rule,
          )
        }
        files.set(file, rules)
        version++
        if (served) text += `\nimport { show as $show } from 'virtual:styles'; await $show(${version})`
        return { code: text, map: out!.map as never }
      },
    },
    resolveId: id => (id === 'virtual:styles' ? id : undefined),
    load: id => (id === 'virtual:styles' ? SHOW : undefined),
    configureServer(server) {
      server.middlewares.use('/@styles.css', (_, response) => {
        response.setHeader('x-version', version)
        response.end(css())
      })
    },
    generateBundle() {
      this.emitFile({ type: 'asset', name: 'styles.css', source: css() })
    },
    transformIndexHtml: {
      order: 'post',
      handler(_, { bundle, path }) {
        const file = Object.keys(bundle ?? {}).find(name => /styles-[^/]+\.css$/.test(name))
        if (!file) return []
        const href = posix.relative(posix.dirname(path), `/${file}`)
        return [{ tag: 'link', attrs: { rel: 'stylesheet', href }, injectTo: 'head' }]
      },
    },
  }
}

// A served module finishes only when the page has the style sheet that holds its rules.
const SHOW = `
const style = document.head.appendChild(document.createElement('style'))
const { fetch } = window // a test may put its own in this place later
let shown = 0, loading
export async function show(version) {
  while (shown < version) await (loading ??= fetch('/@styles.css').then(async response => {
    style.textContent = await response.text()
    shown = Number(response.headers.get('x-version'))
    loading = undefined
  }))
}`
