import { Fragment, type ReactNode } from 'react'
import { composed, searchFold } from '#kit/behaviours/fold-text.ts'
import { escapeRegExp } from '#src/lib/escape-reg-exp.ts'

/** The text with the words marked that begin like one of the searched ones, which "Zurich" does for "Zürich". */
export function markedWords(text: string, words: readonly string[]): ReactNode {
  const searched = words.filter(Boolean).map(word => escapeRegExp(searchFold(word)))
  if (searched.length === 0) return text
  const pattern = new RegExp(String.raw`((?<![\p{L}\p{N}])(?:${searched.join('|')})[\p{L}\p{N}]*)`, 'u')
  const written = composed(text)
  let end = 0
  // What the pattern matches stands at the odd places.
  return searchFold(text)
    .split(pattern)
    .map((folded, index) => {
      const start = end
      end += folded.length
      const piece = written.slice(start, end)
      return index % 2 === 1 ? <mark key={index}>{piece}</mark> : <Fragment key={index}>{piece}</Fragment>
    })
}
