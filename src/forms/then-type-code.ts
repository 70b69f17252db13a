import { lastStep } from '#src/lib/steps.ts'

/** Moves the focus to the field for the code once it is sent, unless the user has done something else by then. */
export async function thenTypeCode(sending: Promise<unknown>): Promise<void> {
  const step = lastStep()
  await sending
  const field = document.querySelector<HTMLElement>('[role="dialog"] [autocomplete="one-time-code"]')
  if (lastStep() === step) field?.focus()
}
