import { useState } from 'react'
import { getDraft, setDraft } from './drafts.ts'

/** A text that somebody is writing. It outlasts its field, and the page, until it is forgotten. */
export function useKeptText(key: string, initial = '') {
  const [text, setText] = useState(() => getDraft(key) || initial)
  return {
    text,
    write: (next: string) => {
      setText(next)
      setDraft(key, next === initial ? '' : next)
    },
    /** What was written since the page showed this text stays. */
    forget: () => {
      if (text.trim() && (getDraft(key) || initial) !== text) return
      setText(initial)
      setDraft(key, '')
    },
    /** What was sent in vain, before what was written since. */
    putBack: (sent: string) => {
      const all = [sent, getDraft(key)].filter(Boolean).join('\n')
      setText(all)
      setDraft(key, all)
    },
  }
}
