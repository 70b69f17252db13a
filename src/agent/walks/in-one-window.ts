/** Windows that the person isn't using let the others go first. */
const POLITE_MS = 150
/** Until then, every other window has heard of the work too. */
const TAKEN_MS = 60_000

/** Does the work in only one of the person's windows, all of which are told of it: in the one in use, if there is one. */
export async function inOneWindow(name: string, work: () => Promise<void>): Promise<void> {
  if (!document.hasFocus()) await wait(POLITE_MS)
  await new Promise<void>((resolve, reject) => {
    const take = async (lock: Lock | null) => {
      if (!lock) return resolve()
      await work().then(resolve, reject)
      await wait(TAKEN_MS)
    }
    navigator.locks.request(name, { ifAvailable: true }, take).catch(reject)
  })
}

const wait = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))
