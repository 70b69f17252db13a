import { defaultToaster } from '#kit/overlays/toast/toaster.ts'

let isTold = false

/** Says once that what is written no longer outlasts the page, as on a full disk. */
export function tellUnstored(error: unknown) {
  console.error('live: a write can’t be stored', error)
  if (isTold) return
  isTold = true
  const isFull = error instanceof Error && error.name === 'QuotaExceededError'
  defaultToaster.error({
    id: 'unstored',
    title: isFull ? "This computer's disk is full." : "This computer can't store what you write.",
    description: "It's still sent, but keep harborloom open until it has arrived.",
    duration: Infinity,
  })
}
