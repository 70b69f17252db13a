import type { Thread } from '#modules/thread/data.ts'
import { type StateLook, stateLook } from '../threads/thread-look.ts'

/** How a thread is referred to. What works or is ready shows only its icon. */
export function threadChipLook({ title, state }: Pick<Thread, 'title' | 'state'>): Pick<StateLook, 'icon' | 'state'> & {
  readonly title: string
  readonly label?: string
} {
  const { icon, state: word } = stateLook(state)
  const isQuiet = state === 'working' || state === 'ready'
  return { title, icon, state: word, ...(!isQuiet && { label: word }) }
}
