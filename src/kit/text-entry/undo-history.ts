export type UndoSettings = {
  /** How many steps can be undone. */
  readonly limit?: number
  /** How long a pause may be within one step, in ms. */
  readonly groupDelay?: number
}
type Recording = { readonly group?: string; readonly time?: number }

/** States to go back to and forth between; quick edits of one group make one step. */
export function createUndoHistory<State>(
  initial: State,
  settings: UndoSettings | (() => UndoSettings | undefined) = {},
) {
  let states: State[] = [initial]
  let current = 0
  let last: { readonly group: string; readonly time: number } | undefined

  const move = (step: number): State | undefined => {
    last = undefined
    const state = states[current + step]
    if (current + step < 0 || current + step >= states.length) return undefined
    current += step
    return state
  }

  return {
    record: (state: State, { group, time = Date.now() }: Recording = {}) => {
      const { limit = 100, groupDelay = 500 } = (typeof settings === 'function' ? settings() : settings) ?? {}
      const isSameStep = group !== undefined && last?.group === group && time - last.time < groupDelay
      states = [...states.slice(0, isSameStep ? current : current + 1), state].slice(-limit - 1)
      current = states.length - 1
      last = group === undefined ? undefined : { group, time }
    },
    /** Takes the place of the current state, within its step. */
    replace: (state: State) => {
      states = states.with(current, state)
    },
    /** The next record begins a new step. */
    seal: () => {
      last = undefined
    },
    undo: () => move(-1),
    redo: () => move(1),
    canUndo: () => current > 0,
    canRedo: () => current < states.length - 1,
    map: (change: (state: State) => State) => {
      states = states.map(change)
    },
    reset: (state: State) => {
      states = [state]
      current = 0
      last = undefined
    },
  }
}
