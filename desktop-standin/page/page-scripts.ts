import { across } from './across.ts'
import { bridgeWorld } from './bridge-world.ts'
import { pageHabits } from './page-habits.ts'
import { pageNews } from './page-news.ts'
import { wire } from './wire.ts'

export type PageNames = {
  /** The browser's function through which the bridge's world tells us something. */
  readonly post: string
  /** The function through which that world hears us. */
  readonly receive: string
}

/**
 * The scripts that run in every page before its own: one in the page's world, one in the bridge's.
 * They go there as text, the application's scripts too: a page's security policy refuses `new Function`.
 */
export function pageScripts(names: PageNames, bridges: readonly string[], args: readonly string[]) {
  const [page, bridge] = [`${names.post}-page`, `${names.post}-bridge`].map(name => JSON.stringify(name))
  const process = JSON.stringify({
    type: 'renderer',
    platform: globalThis.process.platform,
    arch: globalThis.process.arch,
    argv: ['', ...args],
    env: {},
    sandboxed: true,
    contextIsolated: true,
  })

  const inPage = `
    const freeze = value => {
      if (typeof value === 'object' && value !== null) Object.values(Object.freeze(value)).forEach(freeze)
      return value
    }
    ;(${source(across)})(${page}, ${bridge}, (name, value) => {
      if (name === '') (${source(pageHabits)})(value)
      else Object.defineProperty(globalThis, name, { value: freeze(value), enumerable: true })
    })`

  const inBridge = `
    const expose = (${source(across)})(${bridge}, ${page}, () => {})
    const world = (${source(bridgeWorld)})((${source(wire)})(), globalThis[${JSON.stringify(names.post)}], expose)
    globalThis[${JSON.stringify(names.receive)}] = world.receive
    expose('', {
      openWindow: (url, frameName) => world.tell({ kind: 'open', url, frameName, disposition: 'foreground-tab' }),
      allowMedia: kinds => world.ask('media', { kinds }),
      allowScreen: (video, audio) => world.ask('screen', { video, audio }),
    })
    ;(${source(pageNews)})(world.tell)
    ${bridges.map(run).join('\n')}`

  function run(script: string) {
    return `try {
      ;(function (require, process, module, exports) {${script}\n})(world.require, ${process}, { exports: {} }, {})
    } catch (error) {
      console.error('Unable to load the bridge script', error)
    }`
  }

  return { inPage: inMainFrame(inPage), inBridge: inMainFrame(inBridge) }
}

const source = (work: (...args: never[]) => unknown) => work.toString()
const inMainFrame = (script: string) => `if (window === top) {${script}\n}`
