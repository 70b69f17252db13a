import { useRef } from 'react'
import { randomId } from '#core/random-id.ts'

/** Names a form's request by what it asks for: asked again after a lost answer, the backend knows it and does it once. */
export function useRequestId(): (asked: unknown) => string {
  const last = useRef({ asked: '', id: '' })
  return asked => {
    const text = JSON.stringify(asked)
    if (last.current.asked !== text) last.current = { asked: text, id: randomId() }
    return last.current.id
  }
}
