import { visibleText } from './visible-text.ts'

/** How long somebody needs to notice that something else has come under the pointer. */
const NOTICE_MS = 450
/** A hand that rests moves the pointer by less. */
const REST_PX = 5
const LOOK_MS = 50
/** How long a page glides on after the wheel has turned. */
const GLIDE_MS = 300

const PRESS_EVENTS = ['pointerdown', 'mousedown', 'pointerup', 'mouseup', 'click'] as const
const CONTROLS =
  'a[href], button, summary, label, input, select, textarea, [contenteditable], [role=button], [role=link], ' +
  '[role=option], [role=tab], [role=treeitem], [role^=menuitem]'
/** A press only begins to write there. */
const FIELDS = 'input:not([type=checkbox], [type=radio]), select, textarea, [contenteditable]'
/** What moves controls, or gives them another meaning, while all elements stay. */
const attributeFilter = ['aria-label', 'class', 'hidden', 'href', 'style']

/**
 * Lets a press do only what stood under the pointer while it was aimed: a control that has just come there, by a change of
 * the page or by its own scrolling, or that has another meaning now, takes none. Who moves the pointer to it, or turns the
 * wheel until it is there, is never held up, nor are keys and scripts. Gives the function that ends it.
 */
export function keepPressesAimed(): () => void {
  const stopping = new AbortController()
  const options = { capture: true, signal: stopping.signal }
  let rest: { readonly x: number; readonly y: number } | undefined
  let aim = aimAt(null)
  /** When the resting pointer got another aim. */
  let turnedAt = -Infinity
  let changedAt = -Infinity
  let lookedAt = -Infinity
  let wheeledAt = -Infinity
  let pressedAt = -Infinity
  /** Since the last look. */
  let hasPressed = false
  let isHeld = false
  let timer: ReturnType<typeof setTimeout> | undefined

  const seen = () => aimAt(rest ? document.elementFromPoint(rest.x, rest.y) : null)
  const look = () => {
    const next = seen()
    // What a press does at once is expected: its control may have another word now, or the next one stand in its place.
    if (next.control !== aim.control || (next.meaning !== aim.meaning && !hasPressed)) {
      turnedAt = hasPressed ? pressedAt : lookedAt - wheeledAt < GLIDE_MS ? -Infinity : lookedAt
    }
    aim = next
    hasPressed = false
    clearTimeout(timer)
    timer = undefined
    // What slides arrives later than the change that moves it.
    if (performance.now() - changedAt < NOTICE_MS) lookSoon()
  }
  const lookSoon = () => {
    lookedAt = performance.now()
    timer = setTimeout(look, LOOK_MS)
  }
  const onChange = () => {
    changedAt = performance.now()
    if (rest && !timer) lookSoon()
  }
  const onMove = ({ clientX: x, clientY: y }: MouseEvent) => {
    if (rest && Math.hypot(x - rest.x, y - rest.y) < REST_PX) return
    rest = { x, y }
    aim = seen()
    turnedAt = -Infinity
  }
  const onPress = (event: MouseEvent) => {
    const { type, timeStamp, target } = event
    // Keys and scripts click without a count.
    if (!event.isTrusted || event.button !== 0 || (type === 'click' && event.detail === 0)) return
    const isStep = type === 'pointerdown' || type === 'click'
    if (isStep && timer) look()
    if (type === 'pointerdown') {
      onMove(event)
      pressedAt = timeStamp
      isHeld = aim.control !== null && timeStamp - turnedAt < NOTICE_MS
    } else if (type === 'click') {
      isHeld ||= turnedAt > pressedAt && aim.control !== null && aim.control === aimAt(target).control
    }
    if (isHeld) {
      event.preventDefault()
      event.stopImmediatePropagation()
    } else if (isStep) {
      hasPressed = true
      clearTimeout(timer)
      timer = setTimeout(look)
    }
  }

  const changes = new MutationObserver(onChange)
  changes.observe(document, { subtree: true, childList: true, characterData: true, attributeFilter })
  window.addEventListener('scroll', onChange, options)
  window.addEventListener('wheel', ({ timeStamp }) => void (wheeledAt = timeStamp), options)
  window.addEventListener('pointermove', onMove, options)
  for (const type of PRESS_EVENTS) window.addEventListener(type, onPress, options)
  return () => {
    stopping.abort()
    changes.disconnect()
    clearTimeout(timer)
  }
}

function aimAt(target: EventTarget | null) {
  const control = target instanceof Element ? target.closest(CONTROLS) : null
  if (!control || control.matches(FIELDS)) return { control: null, meaning: '' }
  // A link means where it leads, and what is counted on a control isn't its meaning.
  return { control, meaning: control.getAttribute('href') ?? visibleText(control).replaceAll(/\d+/g, '') }
}
