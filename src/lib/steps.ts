/** On a field that only holds what is written until the right one is there. Writing in it is no step. */
export const HOLDS_TEXT = 'data-holds-text'

/** On a question about what is under way, such as a bot's step. Answering it is no step. */
export const COMES_BETWEEN = 'data-comes-between'

/** All keys with a name that do something on the page. The others are modifiers, switch input methods or the sound. */
const STEPS = /^(?:Enter|Tab|Escape|Arrow|Page|Home|End|Insert|ContextMenu|Browser|F\d)/
/** Beside the characters. Input methods and dead keys have names of their own. */
const WRITING_KEYS: ReadonlySet<string> = new Set(['Backspace', 'Delete', 'Dead', 'Process', 'Unidentified'])
const EDITING_LETTERS = /^[acvxyz]$/i
/** Where there is nothing but a text, these lead nowhere else. */
const MOVES_IN_TEXT = /^(?:Arrow|Page|Home|End|Enter)/
/** A pause this long between two letters means that the user has looked at the page. */
const LOOKS_UP_MS = 700
/** A hand that clicks again moves a little. */
const SAME_SPOT_PX = 5

let last = new Event('start')
let field: Element | undefined
let writtenAt = -Infinity

/** The press or key by which the person asked for something last. While it is the same one, they wait for that. */
export const lastStep = (): Event => last

/**
 * The field in which somebody is in the middle of a text, and wrote within the last so many milliseconds. Enter ends one:
 * it sends, or leads to what was named.
 */
export const writtenField = (withinMs = Infinity): Element | undefined =>
  performance.now() - writtenAt < withinMs ? field : undefined

/** Whether the person is typing, also when nothing takes it. They haven't seen yet what has just come. */
export const isTyping = (): boolean => performance.now() - writtenAt < LOOKS_UP_MS

/** What somebody asks for outside the page, such as by a notification, counts like a press. */
export function stepOutside(step = new Event('outside')): void {
  field = undefined
  last = step
}

function noteInput(event: PointerEvent | KeyboardEvent) {
  const { target } = event
  if (!event.isTrusted || !(target instanceof Element) || isAside(event, target)) return
  const writes = event instanceof KeyboardEvent && isWritingKey(event, target)
  const waits = writes ? isAhead(target) : isAgain(event)
  field = writes && target.matches(':read-write') ? target : undefined
  writtenAt = writes ? event.timeStamp : -Infinity
  if (!waits) last = event
}

const isAside = (event: Event, target: Element) =>
  (event instanceof KeyboardEvent && isIdle(event.key)) || target.closest(`[${COMES_BETWEEN}]`) !== null

const isIdle = (key: string) => !/^.$/u.test(key) && !WRITING_KEYS.has(key) && !STEPS.test(key)

function isWritingKey(
  { key, isComposing, shiftKey, altKey, ctrlKey, metaKey }: KeyboardEvent,
  target: Element,
): boolean {
  if (isComposing || WRITING_KEYS.has(key)) return true
  // Where nothing has the focus, Enter does nothing.
  if (MOVES_IN_TEXT.test(key))
    return target.hasAttribute(HOLDS_TEXT) ? !altKey : key === 'Enter' && (shiftKey || target === document.body)
  return ctrlKey || metaKey ? EDITING_LETTERS.test(key) : /^.$/u.test(key)
}

/** Writes for what is still coming. What was pressed for it may have lost the focus, or never had it. */
const isAhead = (target: Element) => target.matches(`body, main, section, [role="dialog"], [${HOLDS_TEXT}]`)

/** Whether an impatient user presses the same thing once more. A key after a text is a new step. */
function isAgain(event: Event): boolean {
  if (event instanceof PointerEvent && last instanceof PointerEvent)
    return Math.hypot(event.x - last.x, event.y - last.y) < SAME_SPOT_PX
  return !field && event instanceof KeyboardEvent && last instanceof KeyboardEvent && event.key === last.key
}

if (typeof window !== 'undefined') {
  window.addEventListener('pointerdown', noteInput, true)
  window.addEventListener('keydown', noteInput, true)
}
