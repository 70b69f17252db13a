import { isUsable } from '#kit/behaviours/focusables.ts'
import { whenThere } from '#src/lib/page-changes.ts'

/** Focuses a thread in the list of the project's, or the list where it doesn't show. */
export function focusThread(threadId: string): void {
  const find = () => {
    const list = threadsList()
    return list?.querySelector<HTMLElement>(`[data-opens-thread="${CSS.escape(threadId)}"]`) ?? list
  }
  whenThere(find, element => element.focus({ preventScroll: true }))
}

/** Leads to the first thread that waits for the viewer. */
export const focusWaitingThread = (): void =>
  whenThere(
    () => threadsList()?.querySelector<HTMLElement>('[data-waits] [data-opens-thread]'),
    thread => {
      thread.scrollIntoView({ behavior: 'smooth', block: 'center' })
      thread.focus({ preventScroll: true, focusVisible: true })
    },
  )

function threadsList(): HTMLElement | undefined {
  const list = document.querySelector<HTMLElement>('[data-project-threads]')
  return list && isUsable(list) ? list : undefined
}
