import { lastStep, type Step } from './steps.ts'

type Answered<Answer> = { readonly answer: Answer; readonly isHere: boolean }

/**
 * Waits for an answer, and tells whether the person still stands where they asked for it. Only then may it lead
 * somewhere, open or close something: nobody is called back from what they have gone on to.
 */
export async function waitHere<Answer>(asked: Promise<Answer> | Answer): Promise<Answered<Answer>> {
  const since = { step: lastStep(), address: address() }
  const answer = await asked
  return { answer, isHere: isStillAt(since) }
}

function isStillAt({ step, address: before }: { readonly step: Step; readonly address: string }): boolean {
  if (step.dialog?.isConnected && !step.dialog.hasAttribute('data-closed')) return true
  return lastStep() === step && address() === before
}

/** Without what is open beside the place. */
const address = () => location.pathname + location.hash.replace(/\?.*/, '')
