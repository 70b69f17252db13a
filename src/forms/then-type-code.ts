import { lastStep } from '#src/lib/steps.ts'

/** Whoever has asked for a code by e-mail types it next, unless they do something else by then. */
export async function thenTypeCode(sending: Promise<unknown>): Promise<void> {
  const step = lastStep()
  await sending
  const field = document.querySelector<HTMLElement>('[role="dialog"] [autocomplete="one-time-code"]')
  if (lastStep() === step) field?.focus()
}
