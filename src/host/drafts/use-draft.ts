import { useState, useSyncExternalStore } from 'react'
import { getDraft, setDraft, subscribeDrafts } from './drafts.ts'
import { noteWriting } from './lost-drafts.ts'

/** The unsent text of a place, as all windows have it. */
export function useDraft(place: string | undefined): readonly [text: string, setText: (text: string) => void] {
  const stored = useSyncExternalStore(subscribeDrafts, () => (place === undefined ? '' : getDraft(place)))
  /** White space alone is no draft, and without a place there is none either. */
  const [unkept, setUnkept] = useState({ place, text: '' })
  const text = stored || (unkept.place === place ? unkept.text : '')
  const setText = (next: string) => {
    const isKept = place !== undefined && next.trim() !== ''
    setUnkept({ place, text: isKept ? '' : next })
    if (place !== undefined) setDraft(place, next)
  }
  return [text, setText]
}

/** What somebody writes into a conversation. It is saved for them when the place that holds it goes away. */
export function useMessageDraft(place: string | undefined): ReturnType<typeof useDraft> {
  const [text, setText] = useDraft(place)
  const write = (next: string) => {
    if (place !== undefined) noteWriting(place)
    setText(next)
  }
  return [text, write]
}
