import type { ChangeSource } from '#kit/core/state/change-source.ts'
import { eventInputType } from '#kit/core/input/modality.ts'

/** How a popup was opened. */
export type Opener = 'pointer' | 'touch' | 'keyboard' | 'imperative'

const OPENERS: { readonly [source in ChangeSource]: Opener } = {
  mouse: 'pointer',
  pen: 'pointer',
  touch: 'touch',
  keyboard: 'keyboard',
  virtual: 'keyboard',
  programmatic: 'imperative',
  agent: 'imperative',
}

export const openerOf = (event?: Event): Opener => (event ? OPENERS[eventInputType(event)] : 'imperative')
