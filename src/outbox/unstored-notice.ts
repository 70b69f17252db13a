import { defaultToaster } from '#kit/overlays/toast/toaster.ts'

const ID = 'unstored'
/** Time to read the notice once nothing depends on it any more. */
const LAST_MS = 5000

/** Most writes have arrived by then, and nothing depends on them any more. */
const PATIENCE_MS = 1000

/** Writes that would be lost with the page. */
let waiting = 0

/** Says that what is written doesn't outlast the page, as on a full disk, until all of it has arrived. */
export function tellUnstored(error: unknown, outcome: Promise<unknown>) {
  console.error('live: a write can’t be stored', error)
  waiting++
  const isFull = error instanceof Error && error.name === 'QuotaExceededError'
  const notice = setTimeout(() => {
    defaultToaster.error({
      id: ID,
      title: isFull ? "This computer's disk is full." : "This computer can't store what you write.",
      description: "It's still sent, but keep harborloom open until it has arrived.",
      duration: Infinity,
    })
  }, PATIENCE_MS)
  const end = () => {
    clearTimeout(notice)
    if (--waiting === 0) defaultToaster.update(ID, { duration: LAST_MS })
  }
  void outcome.then(end, end)
}
