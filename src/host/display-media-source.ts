import { bridge } from './bridge.ts'

type MediaSource = { readonly id: string; readonly name: string }

declare global {
  /** Calls share a screen through this where it is there, and through the browser's own way where it isn't. */
  var getDisplayMediaSource: (() => Promise<MediaSource[]>) | undefined
}

/** Lets the person pick a screen or a window; fails as the browser's own picker does. */
export async function getDisplayMediaSource(): Promise<MediaSource[]> {
  const answer = await bridge.app.pickScreen().catch(() => undefined)
  if (!answer?.ok) throw new Error("Couldn't open the screen picker")
  const picked = answer.value
  if (picked.status === 'picked') return [{ id: picked.id, name: picked.name }]
  const message = picked.status === 'cancelled' ? 'Permission denied' : 'Permission denied by system'
  throw new DOMException(message, 'NotAllowedError')
}
