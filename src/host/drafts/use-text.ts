import { useState, useSyncExternalStore } from 'react'
import { randomId } from '#core/random-id.ts'
import { getDraft, setDraft, subscribeDrafts, type TextPlace } from './drafts.ts'
import { endText, returnText, sendText } from './sent-texts.ts'
import { findTexts, subscribeTexts, type TextRecord } from './text-records.ts'

/** Draws with the texts that fit, anew only when one of them has changed. */
export function useTexts(fits: (text: TextRecord) => boolean): readonly TextRecord[] {
  const [keep] = useState(() => {
    let last: readonly TextRecord[] = []
    return (now: readonly TextRecord[]) => {
      const isSame = now.length === last.length && now.every((text, index) => text === last[index])
      return isSame ? last : (last = now)
    }
  })
  return useSyncExternalStore(subscribeTexts, () => keep(findTexts(fits)))
}

/** A text on its way. */
export type TakenText = {
  /** The same as before for a text that came back, so that it can't arrive twice. */
  readonly id: string
  readonly text: string
  /** Somebody has it. */
  readonly told: () => void
  /** It comes back before what was written since. */
  readonly refused: () => void
}

export type WrittenText = ReturnType<typeof useText>

/**
 * What somebody writes in a place. It is saved while they write, in all windows the same, and stays until somebody has
 * it. Without a place it lasts as long as its field.
 */
export function useText(place: TextPlace | undefined, initial = '') {
  const stored = useSyncExternalStore(subscribeDrafts, () => (place === undefined ? '' : getDraft(place)))
  /** White space alone is no draft, nor is what stood there at first. */
  const [unkept, setUnkept] = useState({ place, text: initial })
  const [taken, setTaken] = useState<TakenText>()
  const text = stored || (unkept.place === place ? unkept.text : initial)

  const write = (next: string) => {
    const isKept = place !== undefined && next.trim() !== '' && next !== initial
    setUnkept({ place, text: isKept ? initial : next })
    if (place === undefined) return
    setDraft(place, isKept ? next : '')
  }
  return {
    text,
    write,
    /** What a form shows that stays until the answer is there. Another one is empty by then. */
    shown: taken?.text ?? text,
    isSent: taken !== undefined,
    /** The text leaves its field, and is on its way. */
    take: (): TakenText => {
      const id = place !== undefined && text.trim() ? sendText(place, text) : randomId()
      setUnkept({ place, text: initial })
      const end = () => setTaken(current => (current === sent ? undefined : current))
      const sent: TakenText = {
        id,
        text,
        told() {
          endText(id)
          end()
        },
        refused() {
          returnText(id)
          if (place === undefined || !text.trim()) setUnkept(now => (now.text === initial ? { place, text } : now))
          end()
        },
      }
      setTaken(sent)
      return sent
    },
  }
}

/** Sends the fields of a form together. */
export function takeAll(fields: readonly Pick<WrittenText, 'take'>[]) {
  const taken = fields.map(field => field.take())
  return {
    ids: taken.map(({ id }) => id),
    told: () => taken.forEach(text => text.told()),
    refused: () => taken.forEach(text => text.refused()),
  }
}

/** Does what the fields of a form are for. When that fails, they have their texts again. */
export async function sendingAll<Answer>(
  fields: readonly Pick<WrittenText, 'take'>[],
  work: (...ids: string[]) => Promise<Answer>,
): Promise<Answer> {
  const taken = takeAll(fields)
  try {
    const answer = await work(...taken.ids)
    taken.told()
    return answer
  } catch (failure) {
    taken.refused()
    throw failure
  }
}
