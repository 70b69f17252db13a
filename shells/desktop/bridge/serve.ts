import type { IpcMain, IpcMainInvokeEvent } from 'electron'
import { validateNow, type InputOf, type OutputOf, type Schema } from '#core/schema.ts'
import { checked } from '../../../app/runtime/checked.ts'
import { fromOurWindow, type Ours } from '../../../app/runtime/trusted-sender.ts'
import { bridgeCalls, type BridgeAnswer, type BridgeCallName, type BridgeCalls } from './calls.ts'

type Handler<Input extends Schema, Output extends Schema> = (
  input: OutputOf<Input>,
) => InputOf<Output> | Promise<InputOf<Output>>

export type BridgeHandlers = {
  readonly [Name in BridgeCallName]: Handler<BridgeCalls[Name]['input'], BridgeCalls[Name]['output']>
}

/** Answers the calls of the page global `desktopBridge`. Gives the function that ends this. */
export function serveBridge(
  endpoint: Pick<IpcMain, 'handle' | 'removeHandler'>,
  ours: Ours,
  handlers: BridgeHandlers,
): () => void {
  const calls = {
    showNotification: serveCall(bridgeCalls.showNotification, ours, handlers.showNotification),
    hasFeature: serveCall(bridgeCalls.hasFeature, ours, handlers.hasFeature),
  }
  for (const [name, answer] of Object.entries(calls)) endpoint.handle(`bridge:${name}`, answer)
  return () => {
    for (const name of Object.keys(calls)) endpoint.removeHandler(`bridge:${name}`)
  }
}

const serveCall =
  <Input extends Schema, Output extends Schema>(
    call: { readonly input: Input; readonly output: Output },
    ours: Ours,
    handler: Handler<Input, Output>,
  ) =>
  async (event: IpcMainInvokeEvent, given: unknown): Promise<BridgeAnswer<OutputOf<Output>>> => {
    if (!fromOurWindow(event, ours)) return { ok: false, refusal: 'not-our-window' }
    const input = validateNow(call.input, given)
    if (!input.ok) return { ok: false, refusal: 'bad-input' }
    return { ok: true, value: checked(call.output, await handler(input.value)) }
  }
