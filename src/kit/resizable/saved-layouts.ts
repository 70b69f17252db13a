import { isPlainObject } from '#kit/core/state/equality.ts'
import type { Layout } from './move-handle.ts'

export type LayoutStorage = Pick<Storage, 'getItem' | 'setItem'>

const keyOf = (saveId: string) => `ui-sdk-resizable:${saveId}`

/** The layout that was saved for exactly these panels. */
export function readSavedLayout(
  saveId: string,
  panelIds: readonly string[],
  storage = localStorageIfAny(),
): Layout | undefined {
  const saved = storage && readAll(saveId, storage)[panelIds.join()]
  const isLayout = Array.isArray(saved) && saved.length === panelIds.length && saved.every(isSize)
  return isLayout ? saved : undefined
}

export function saveLayout(saveId: string, panelIds: readonly string[], layout: Layout, storage = localStorageIfAny()) {
  if (!storage) return
  const rounded = layout.map(size => Math.round(size * 1000) / 1000)
  try {
    storage.setItem(keyOf(saveId), JSON.stringify({ ...readAll(saveId, storage), [panelIds.join()]: rounded }))
  } catch {
    // The storage is full or forbidden; the layout holds all the same.
  }
}

const isSize = (size: unknown): size is number => Number.isFinite(size)

/** Everything under the save id, by the ids of the panels. */
function readAll(saveId: string, storage: LayoutStorage): Readonly<Record<string, unknown>> {
  try {
    const saved: unknown = JSON.parse(storage.getItem(keyOf(saveId)) ?? '{}')
    return isPlainObject(saved) ? saved : {}
  } catch {
    return {}
  }
}

function localStorageIfAny(): LayoutStorage | undefined {
  try {
    return typeof window === 'undefined' ? undefined : window.localStorage
  } catch {
    return undefined
  }
}
