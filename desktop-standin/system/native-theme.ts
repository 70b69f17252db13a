import { EventEmitter } from 'node:events'
import { desktop } from '../desktop.ts'
import { strict } from '../strict.ts'

type Offered = 'shouldUseDarkColors' | 'themeSource'

class NativeTheme extends EventEmitter implements Pick<Electron.NativeTheme, Offered> {
  #source: Electron.NativeTheme['themeSource'] = 'system'

  get themeSource() {
    return this.#source
  }

  set themeSource(source) {
    this.#change(() => (this.#source = source))
  }

  get shouldUseDarkColors() {
    return this.#source === 'system' ? desktop.dark : this.#source === 'dark'
  }

  /** The person turns the whole system dark or light. */
  turnSystem(dark: boolean) {
    this.#change(() => (desktop.dark = dark))
  }

  #change(set: () => void) {
    const before = this.shouldUseDarkColors
    set()
    if (this.shouldUseDarkColors !== before) this.emit('updated')
  }
}
strict('nativeTheme', NativeTheme.prototype)

export const nativeTheme = new NativeTheme()
