import { type KeyboardEvent, useState } from 'react'
import { failureMessage } from '#src/backend/failure-message.ts'
import type { AskCardProps, AskChoice } from './ask-card.tsx'

const FAILED = "The answer didn't go through. Try again."

/** The digits that pick an option by its place. */
export const ANSWER_KEYS = '123456789'

export type AskAnswer = ReturnType<typeof useAskAnswer>

/** Picks and sends answers, one at a time. */
export function useAskAnswer(props: AskCardProps) {
  const { state, error, blocked, options, multiple = false, onAnswer, onAnswerMany, answerKeys = true } = props
  const [pending, setPending] = useState<AskChoice | 'selected' | 'words'>()
  const [selected, setSelected] = useState<readonly string[]>([])
  const [failure, setFailure] = useState<string>()
  const isBlocked = blocked !== undefined
  const isPending = pending !== undefined

  /** What the action gives; false also when it failed. */
  const send = async (what: typeof pending, action: () => unknown): Promise<unknown> => {
    setPending(what)
    setFailure(undefined)
    try {
      return await action()
    } catch (reason) {
      setFailure(failureMessage(reason, FAILED))
      return false
    } finally {
      setPending(undefined)
    }
  }

  const pick = (option: AskChoice) => {
    if (isBlocked || isPending || option.disabled) return
    if (multiple) setSelected(toggled(selected, option, options))
    else if (onAnswer) void send(option, () => onAnswer(option.value))
  }

  return {
    isBlocked,
    isPending,
    problem: failure ?? (state === 'failed' ? (error ?? FAILED) : undefined),
    isPicked: ({ value }: AskChoice): boolean =>
      multiple ? selected.includes(value) : typeof pending === 'object' && pending.value === value,
    pick,
    selected,
    isSending: pending === 'selected',
    sendSelected: () => onAnswerMany && void send('selected', () => onAnswerMany(selected)),
    isWriting: pending === 'words',
    write: (action: () => unknown) => send('words', action),
    onKeyDown: (event: KeyboardEvent) => {
      const { key, metaKey, ctrlKey, altKey, target } = event
      if (!answerKeys || metaKey || ctrlKey || altKey || key.length !== 1 || isTextField(target)) return
      const option = options[ANSWER_KEYS.indexOf(key)]
      if (!option || option.disabled) return
      event.preventDefault()
      pick(option)
    },
  }
}

const isTextField = (target: EventTarget) => target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement

/** In the order of the picks. What can only be picked alone takes the place of the others, and they take its place. */
export function toggled(
  selected: readonly string[],
  { value, alone }: AskChoice,
  options: readonly AskChoice[],
): readonly string[] {
  if (selected.includes(value)) return selected.filter(known => known !== value)
  if (alone) return [value]
  return [...selected.filter(known => !options.some(other => other.value === known && other.alone)), value]
}
