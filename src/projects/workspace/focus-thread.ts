import { focusWhenReady } from '../layout/focus-when-ready.ts'

/** Focuses a thread in the list of the project's, or the list where it doesn't show. */
export function focusThread(threadId: string): void {
  focusWhenReady(() => {
    const list = threadsList()
    return list?.querySelector<HTMLElement>(`[data-opens-thread="${CSS.escape(threadId)}"]`) ?? list
  })
}

/** Leads to the first thread that waits for the viewer. */
export const focusWaitingThread = (): void =>
  focusWhenReady(() => threadsList()?.querySelector<HTMLElement>('[data-waits] [data-opens-thread]'), {
    scroll: true,
    visible: true,
  })

const threadsList = () => document.querySelector<HTMLElement>('[data-project-threads]')
