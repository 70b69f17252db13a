import type { InputOf, OutputOf } from '#core/schema.ts'
import { z } from '#core/zod.ts'

const appPath = z
  .string()
  .refine(
    path => path.startsWith('/') && !path.startsWith('//'),
    'A path in the app, such as /channels/general, not another site',
  )

/** The calls of the page global `desktopBridge`. */
export const bridgeCalls = {
  showNotification: {
    input: z.object({ title: z.string().min(1), body: z.string(), link: appPath }),
    output: z.object({ status: z.enum(['shown', 'not-allowed', 'not-here']) }),
  },
  hasFeature: {
    input: z.object({ feature: z.enum(['notifications', 'local-folders']) }),
    output: z.object({ here: z.boolean() }),
  },
}

export type BridgeCalls = typeof bridgeCalls
export type BridgeCallName = keyof BridgeCalls

export type BridgeAnswer<Value> =
  | { readonly ok: true; readonly value: Value }
  | { readonly ok: false; readonly refusal: 'not-our-window' | 'bad-input' }

/** The page global `desktopBridge`. */
export type DesktopBridge = {
  readonly [Name in BridgeCallName]: (
    input: InputOf<BridgeCalls[Name]['input']>,
  ) => Promise<BridgeAnswer<OutputOf<BridgeCalls[Name]['output']>>>
}
