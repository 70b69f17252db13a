import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createStore } from '#kit/core/state/store.ts'
import { createDraftCommit } from './draft-commit.ts'

type Draft = { key: string; pointer?: boolean; order: string }
type State = { order: string; draft: Draft | null; other: number }

let host: HTMLElement
let log: string[]
let accepts: boolean | 'later' | 'throws'
beforeEach(() => {
  host = document.body.appendChild(document.createElement('div'))
  host.innerHTML = '<div id="a" tabindex="0"><i tabindex="0"></i><b tabindex="0"></b></div>'
  log = []
  accepts = true
})
afterEach(() => host.remove())

const setup = () => {
  const store = createStore<State>({ order: 'abc', draft: null, other: 0 })
  const edit = createDraftCommit({
    store,
    draft: 'draft',
    value: 'order',
    shown: (source: Draft | string) => (typeof source === 'string' ? source : source.order),
    same: (a, b) => a === b,
    rebase: (draft, order, moved) =>
      order.includes(draft.key) ? { ...draft, order: moved ? draft.order : order } : null,
    commit: ({ order }) => {
      if (accepts === 'throws') throw new Error('bug')
      if (accepts === 'later') queueMicrotask(() => store.set({ order }))
      else if (accepts) store.set({ order })
      return accepts !== false
    },
    say: (type, _, order) => log.push(`${type} ${order}`),
    element: key => host.querySelector<HTMLElement>(`#${key}`) ?? undefined,
  })
  return { store, edit }
}
const tasks = async () => {
  for (let task = 0; task < 3; task++) await new Promise(resolve => setTimeout(resolve))
}

test('an accepted draft stays until the new value is there', async () => {
  accepts = 'later'
  const { store, edit } = setup()
  edit.setDraft({ key: 'a', order: 'abc' })
  edit.setDraft({ key: 'a', order: 'bac' })
  edit.drop('move-key')
  expect(log).toEqual(['drop bac'])
  expect(edit.draft()).toMatchObject({ order: 'bac' })
  await Promise.resolve()
  expect(store.get()).toMatchObject({ order: 'bac', draft: null })
})

test.each([
  { name: 'a refused one', accepts: false, order: 'bac', said: 'cancel abc' },
  { name: 'one whose callback throws', accepts: 'throws' as const, order: 'bac', said: 'cancel abc' },
  { name: 'one that changes nothing', accepts: true, order: 'abc', said: 'drop abc' },
])('$name is gone at once', ({ accepts: isAccepted, order, said }) => {
  accepts = isAccepted
  const report = vi.spyOn(window, 'reportError').mockImplementation(() => {})
  const { store, edit } = setup()
  edit.setDraft({ key: 'a', order: 'abc' })
  edit.setDraft({ key: 'a', order })
  edit.drop('drag')
  expect(store.get()).toMatchObject({ order: 'abc', draft: null })
  expect(log).toEqual([said])
  edit.drop('drag')
  edit.cancel()
  expect(log).toHaveLength(1)
  expect(report).toHaveBeenCalledTimes(isAccepted === 'throws' ? 1 : 0)
  report.mockRestore()
})

test('a draft follows the value until it has moved, and goes with its item', () => {
  const { store, edit } = setup()
  edit.setDraft({ key: 'a', order: 'abc' })
  store.set({ order: 'cab' })
  expect(edit.draft()?.order).toBe('cab')
  edit.setDraft({ key: 'a', order: 'cba' })
  store.set({ order: 'abc' })
  expect(edit.draft()?.order).toBe('cba')
  store.set({ order: 'bc' })
  expect(edit.draft()).toBeNull()
})

test('focus returns to where it was inside the item, unless it has gone elsewhere', async () => {
  const { edit } = setup()
  const inner = host.querySelector('b')
  const item = inner?.parentElement
  inner?.focus()
  edit.setDraft({ key: 'a', order: 'bac' })
  item?.remove()
  if (item) host.append(item)
  edit.cancel()
  await tasks()
  expect(document.activeElement).toBe(inner)

  const elsewhere = host.appendChild(document.createElement('button'))
  edit.focusLater('a')
  elsewhere.focus()
  await tasks()
  expect(document.activeElement).toBe(elsewhere)
  edit.setDraft({ key: 'a', order: 'bac', pointer: true })
  elsewhere.remove()
  edit.cancel()
  await tasks()
  expect(document.activeElement).toBe(document.body)
})
