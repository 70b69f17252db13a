import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { control } from './control.ts'

/**
 * Takes the control's commands at the port in `STANDIN_CONTROL`: `["menu", "File", "Settings…"]` in the body of a POST
 * gives `{ value }` or `{ error }`. With port 0 the system chooses one, which the process that started us hears.
 */
export async function openControl(port = process.env.STANDIN_CONTROL): Promise<() => void> {
  if (!port) return () => {}
  const server = createServer((request, answer) => {
    answer.setHeader('connection', 'close') // a kept connection may end just as the next command comes
    void request.toArray().then(parts => answer.end(JSON.stringify(run(Buffer.concat(parts).toString()))))
  })
  await new Promise<void>((done, fail) => server.once('error', fail).listen(Number(port), '127.0.0.1', done))
  process.send?.((server.address() as AddressInfo).port)
  return () => void server.close()
}

function run(text: string): { value: unknown } | { error: string } {
  try {
    const [name, ...args] = JSON.parse(text)
    const commands = new Map<string, (...args: never[]) => unknown>(Object.entries(control.do))
    const command = commands.get(name)
    if (!command) throw new Error(`No command ${name}, only: ${[...commands.keys()].join(', ')}`)
    return { value: command(...(args as never[])) ?? null }
  } catch (error) {
    return { error: error instanceof Error ? error.message : String(error) }
  }
}
