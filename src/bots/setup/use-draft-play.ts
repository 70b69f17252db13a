import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react'
import { prefersReducedMotion } from '#kit/core/input/page.ts'
import { usePreferences } from '#src/host/preferences/preferences.ts'
import { type DraftValues, emptyDraft } from './draft-values.ts'
import { type DraftScene, playDraft, restingPointer } from './play-draft.ts'
import { pointOverButton, pointOverField } from './pointer-place.ts'

/** How long a draft that doesn't move is there to be read. */
const STILL_MS = 380

type DraftPlayInput = {
  /** Of a bot that is changed. */
  readonly start?: DraftValues
  readonly target: DraftValues
  readonly card: RefObject<HTMLElement | null>
  readonly onComplete: () => void
}

/** What a draft shows while it fills itself in, and the way to be done sooner. */
export function useDraftPlay({ start, target, card, onComplete }: DraftPlayInput) {
  const { reduceMotion } = usePreferences()
  const isStill = reduceMotion || prefersReducedMotion()
  const [scene, setScene] = useState<DraftScene>(() => ({
    values: isStill ? target : (start ?? emptyDraft),
    settled: isStill || start !== undefined,
    phase: 'typing',
    hovered: false,
    pointer: restingPointer,
  }))
  const isComplete = useRef(false)
  const complete = () => {
    if (isComplete.current) return
    isComplete.current = true
    setScene(({ pointer }) => ({
      values: target,
      settled: true,
      phase: 'done',
      hovered: false,
      pointer: { ...pointer, visible: false },
    }))
    onComplete()
  }
  const finish = useEffectEvent(complete)

  const inputs = JSON.stringify([start, target])
  const play = useEffectEvent(async (wait: (ms: number) => Promise<void>) => {
    if (isStill) return wait(STILL_MS)
    const box = (selector?: string) => {
      const element = selector ? card.current?.querySelector(selector) : card.current
      return element?.getBoundingClientRect()
    }
    await playDraft({
      start: start ?? emptyDraft,
      target,
      isChange: start !== undefined,
      show: setScene,
      overField: (field, progress) => pointOverField(box(), box(`[data-draft-field="${field}"]`), field, progress),
      overButton: () => pointOverButton(box(), box('[data-draft-submit]')),
      wait,
    })
  })
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined
    // A draft that is gone never ends its wait.
    const wait = (ms: number) =>
      new Promise<void>(resolve => {
        timer = setTimeout(() => (isComplete.current ? undefined : resolve()), ms)
      })
    void play(wait).then(() => finish())
    return () => clearTimeout(timer)
  }, [inputs, isStill])

  return { scene, isStill, complete }
}
