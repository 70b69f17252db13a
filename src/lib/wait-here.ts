type Answered<Answer> = { readonly answer: Answer; readonly isHere: boolean }

/**
 * Waits for an answer, and tells whether the person still stands where they asked for it. Only then may it lead
 * somewhere, open or close something: nobody is called back from what they have gone on to.
 */
export async function waitHere<Answer>(asked: Promise<Answer> | Answer): Promise<Answered<Answer>> {
  const since = { step: lastStep, address: address() }
  const answer = await asked
  return { answer, isHere: isStillAt(since) }
}

/** A press or a key, and the dialog that it went to, in which one may go on for as long as it is open. */
type Step = { readonly event?: PointerEvent | KeyboardEvent; readonly dialog?: Element | null }

const MODIFIERS: ReadonlySet<string> = new Set(['Shift', 'Control', 'Alt', 'Meta'])
/** A hand that clicks again moves a little. */
const SAME_SPOT_PX = 5

let lastStep: Step = {}

function isStillAt({ step, address: before }: { readonly step: Step; readonly address: string }): boolean {
  if (step.dialog?.isConnected && !step.dialog.hasAttribute('data-closed')) return true
  return lastStep === step && address() === before
}

/** Without what is open beside the place. */
const address = () => location.pathname + location.hash.replace(/\?.*/, '')

function noteStep(event: PointerEvent | KeyboardEvent) {
  if (event instanceof KeyboardEvent && MODIFIERS.has(event.key)) return
  if (lastStep.event && isAgain(event, lastStep.event)) return
  const dialog = event.target instanceof Element ? event.target.closest('[role="dialog"], [role="alertdialog"]') : null
  lastStep = { event, dialog }
}

/** Who waits may press again, also where a menu has closed by then. */
function isAgain(event: Event, before: Event): boolean {
  if (event instanceof PointerEvent && before instanceof PointerEvent)
    return Math.hypot(event.x - before.x, event.y - before.y) < SAME_SPOT_PX
  return event instanceof KeyboardEvent && before instanceof KeyboardEvent && event.key === before.key
}

if (typeof document !== 'undefined') {
  document.addEventListener('pointerdown', noteStep, true)
  document.addEventListener('keydown', noteStep, true)
}
