import { lastStep } from './steps.ts'

/** Finds a dialog, whatever it asks. */
export const DIALOG = '[role="dialog"], [role="alertdialog"]'

type Answered<Answer> = { readonly answer: Answer; readonly isHere: boolean }

/**
 * Waits for an answer, and tells whether the person still stands where they asked for it. Only then may it lead
 * somewhere, open or close something: nobody is called back from what they have gone on to.
 */
export async function waitHere<Answer>(asked: Promise<Answer> | Answer): Promise<Answered<Answer>> {
  const since = { step: lastStep(), dialog: dialogNow(), address: address() }
  const answer = await asked
  return { answer, isHere: isStillAt(since) }
}

type Place = { readonly step: Event; readonly dialog: Element | null | undefined; readonly address: string }

function isStillAt({ step, dialog, address: before }: Place): boolean {
  if (dialog?.isConnected && !dialog.hasAttribute('data-closed')) return true
  return lastStep() === step && address() === before
}

/** In which the answer is asked for, also by an agent's press. */
function dialogNow() {
  const { target } = globalThis.event?.target instanceof Element ? globalThis.event : lastStep()
  return target instanceof Element ? target.closest(DIALOG) : undefined
}

/** Without what is open beside the place. */
const address = () => location.pathname + location.hash.replace(/\?.*/, '')
