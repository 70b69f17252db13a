import { announce } from '#kit/collections/announcer.ts'
import type { Token } from './token-value.ts'

/** Speaks what is said within one task as one text, since the announcer keeps only the last one. */
export function createSpeaker(): (text: string) => void {
  let said: string[] = []
  return text => {
    if (said.length === 0) {
      setTimeout(() => {
        said = []
      })
    }
    said.push(text)
    announce(said.join('. '))
  }
}

/** The kind and the state of a token, for those who don't see its looks. */
export function describeToken({ type, status }: Token): string {
  if (status === 'pending') return `${type}, loading`
  return status === 'unresolved' ? `${type}, unresolved` : type
}
