import { EventEmitter } from 'node:events'
import Module from 'node:module'

/** What a helper process has besides Node: its port to the main process. Messages wait until it listens. */
class ParentPort extends EventEmitter {
  postMessage(message: unknown) {
    process.send?.(message)
  }
}

const parentPort = new ParentPort()
parentPort.once('newListener', () => {
  process.on('message', data => parentPort.emit('message', { data, ports: [] }))
})
process.once('disconnect', () => process.exit())
Object.assign(process, { parentPort, type: 'utility' })

// Under plain Node the package of this name starts to download the real shell.
const loader = Module as unknown as { _load: (name: string, ...rest: unknown[]) => unknown }
const load = loader._load
loader._load = (name, ...rest) => {
  if (name === 'electron') throw new Error('The desktop stand-in gives helper processes no electron')
  return load.call(Module, name, ...rest)
}
