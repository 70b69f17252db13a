import { EventEmitter } from 'node:events'
import { desktop } from '../desktop.ts'
import { strict } from '../strict.ts'

/** Its events (`suspend`, `resume`, `lock-screen`, …) come from the control. */
class PowerMonitor extends EventEmitter implements Pick<Electron.PowerMonitor, 'getSystemIdleTime'> {
  getSystemIdleTime = () => desktop.idleSeconds
}
strict('powerMonitor', PowerMonitor.prototype)

export const powerMonitor = new PowerMonitor()
