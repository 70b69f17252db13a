import { announce } from '#kit/collections/announcer.ts'

const WAIT_MS = 350
const NO_BREAK_SPACE = '\u00A0'

export type TriggerStatus = {
  /** A trigger is being followed. */
  readonly isActive: boolean
  readonly isOpen: boolean
  readonly isLoading: boolean
  readonly argument: string | null
  readonly hint: string
  readonly count: number
}

export function triggerMenuStatusText({ isActive, isOpen, isLoading, argument, hint, count }: TriggerStatus): string {
  if (!isActive) return ''
  if (isLoading) return 'Loading'
  if (!isOpen) return argument === null ? '' : `${argument}. ${hint}`.trim()
  if (count === 0) return 'No matches'
  const noun = count === 1 ? 'suggestion' : 'suggestions'
  const next = argument === null ? '' : ', Tab for the next'
  return `${count} ${noun}. Up and Down to choose, Enter to insert${next}`
}

export type StatusSpeaker = ReturnType<typeof createStatusSpeaker>

/** Tells assistive technology how the menu stands: through the page's own status element, else the announcer. */
export function createStatusSpeaker(read: () => string) {
  let element: HTMLElement | undefined
  let writesText = false
  let timer: ReturnType<typeof setTimeout> | undefined
  let said = ''

  const write = (target: HTMLElement) => {
    const text = (said = read())
    // An unchanged text isn't spoken again.
    target.textContent = text && target.textContent === text ? text + NO_BREAK_SPACE : text
  }
  const speak = () => {
    const target = element
    said = read()
    if (!target) return announce(said)
    if (!writesText) return
    clearTimeout(timer)
    timer = setTimeout(() => write(target), WAIT_MS)
  }
  return {
    speak,
    /** Speaks unless that would repeat what was said last. */
    speakChange: () => {
      if (read() !== said) speak()
    },
    /** Speaks through the element, which the page fills itself unless the menu is to write into it. */
    bind: (target: HTMLElement, text: boolean): (() => void) => {
      element = target
      writesText = text
      speak()
      return () => {
        clearTimeout(timer)
        if (element === target) element = undefined
      }
    },
    stop: () => clearTimeout(timer),
  }
}
