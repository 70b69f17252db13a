import { announce } from '#kit/collections/announcer.ts'
import type { ComponentContext, OptionKinds } from '#kit/core/declaring/declaration.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { type FieldState, fieldStatus } from './field-control-attributes.ts'

/** When an error shows: always, never, for a flag of the browser's checks, or for whatever is wrong. */
export type ErrorMatch = boolean | string | null | undefined

/** The match that an attribute's text stands for. */
export function parseMatch(match: ErrorMatch): boolean | string | undefined {
  if (match === '' || match === 'true') return true
  return match === 'false' ? false : (match ?? undefined)
}

export function errorShows(state: FieldState, given: ErrorMatch): boolean {
  const match = parseMatch(given)
  if (typeof match === 'boolean') return match
  const { disabled, invalid } = fieldStatus(state)
  if (disabled || !invalid) return false
  return match === undefined || (state.external === undefined && state.validity.flags.includes(match))
}

type Context = ComponentContext<OptionKinds, FieldState>
const matchOf = ({ match }: { readonly match?: ErrorMatch }) => match

/** Names the errors of a field: the first that shows keeps the plain id for as long as it is there. */
export function createErrorIds(context: Context) {
  const plainId = `${context.id}-error`
  let holder: { readonly key: string } | undefined
  const errors = () => context.parts().filter(({ slot }) => slot === 'error')
  return {
    shows: () => errors().some(({ props }) => errorShows(context.store.get(), matchOf(props))),
    errorId: (state: FieldState, key: string) => {
      const holding = holder ?? errors().find(({ ownId, props }) => !ownId && errorShows(state, matchOf(props)))
      return holding?.key === key ? plainId : `${plainId}-${key}`
    },
    holdError: (element: HTMLElement, key: string) => {
      if (element.id !== plainId) return () => {}
      const hold = { key }
      holder = hold
      return () =>
        queueFlush(() => {
          if (holder === hold && !element.isConnected) holder = undefined
        })
    },
  }
}

/**
 * Lets screen readers speak errors that come while the person works. They read those themselves that are there at first,
 * or that a submit shows, since the focus moves to the control then.
 */
export function createErrorAnnouncer() {
  let isQuiet = true
  let timer: ReturnType<typeof setTimeout> | undefined
  return {
    /** Keeps errors quiet that show up before the next task. */
    hush: () => {
      isQuiet = true
      clearTimeout(timer)
      timer = setTimeout(() => {
        isQuiet = false
      })
    },
    announce: (error: HTMLElement): (() => void) => {
      let isKnown = isQuiet
      let last = ''
      const read = () => {
        const text = error.textContent.replace(/\s+/g, ' ').trim()
        if (text === last) return
        last = text
        if (text && !isKnown) announce(text, { doc: error.ownerDocument })
      }
      const observer = new MutationObserver(read)
      observer.observe(error, { childList: true, characterData: true, subtree: true })
      const firstRead = setTimeout(() => {
        read()
        isKnown = false
      })
      return () => {
        observer.disconnect()
        clearTimeout(firstRead)
      }
    },
  }
}
