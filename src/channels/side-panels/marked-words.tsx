import { Fragment, type ReactNode } from 'react'
import { escapeRegExp } from '#src/lib/escape-reg-exp.ts'

/** The text with the words marked that begin like one of the searched ones. */
export function markedWords(text: string, words: readonly string[]): ReactNode {
  const searched = words.filter(Boolean).map(escapeRegExp)
  if (searched.length === 0) return text
  const pattern = new RegExp(String.raw`((?<![\p{L}\p{N}])(?:${searched.join('|')})[\p{L}\p{N}]*)`, 'iu')
  // What the pattern matches stands at the odd places.
  return text
    .split(pattern)
    .map((piece, index) =>
      index % 2 === 1 ? <mark key={index}>{piece}</mark> : <Fragment key={index}>{piece}</Fragment>,
    )
}
