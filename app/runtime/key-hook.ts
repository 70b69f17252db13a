/** Reports every key that goes down or up, whichever application has the focus. */
export type KeyHook = {
  /** The code of each key by its name. */
  readonly codes: Readonly<Record<string, number>>
  /** Gives the function that stops listening. */
  start(onKey: (code: number, isDown: boolean) => void): () => void
}

/** Nothing when the system has no such hook for us. */
export async function loadKeyHook(): Promise<KeyHook | undefined> {
  // Without a display the hook would end the whole process.
  if (process.platform === 'linux' && !process.env.DISPLAY) return undefined
  const module = await import('uiohook-napi').catch(() => undefined)
  if (!module) return undefined
  const { uIOhook, UiohookKey } = module
  return {
    codes: UiohookKey,
    start(onKey) {
      const down = ({ keycode }: { keycode: number }) => onKey(keycode, true)
      const up = ({ keycode }: { keycode: number }) => onKey(keycode, false)
      uIOhook.on('keydown', down).on('keyup', up)
      uIOhook.start()
      return () => {
        uIOhook.stop()
        uIOhook.off('keydown', down).off('keyup', up)
      }
    },
  }
}
