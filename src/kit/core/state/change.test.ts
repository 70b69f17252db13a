import { afterEach, expect, test } from 'vitest'
import { type ChangeDetails, createChange, createCommit } from './change.ts'
import { changeSource, eventSource, withSource } from './change-source.ts'
import { defineComponent } from '../declaring/define-component.ts'
import { instanceHooks } from '../declaring/instance-hooks.ts'

const select = defineComponent({
  name: 'select',
  options: {
    value: 'list',
    open: 'boolean',
    onValueChange: 'callback',
    onOpenChange: 'callback',
    onValueCommit: 'callback',
  },
  state: options => ({ value: (options.value ?? []) as readonly string[], open: options.open ?? false }),
  sync: ({ value, open }) => ({
    ...(value && { value: value as readonly string[] }),
    ...(open !== undefined && { open }),
  }),
  api: context => {
    const commit = createCommit(context)
    context.onDestroy(() => commit('value', [], { reason: 'unmount' }))
    return { change: createChange(context), commit }
  },
  slots: () => ({}),
  commits: ['value'],
})

const reported: unknown[] = []
instanceHooks.change = (id, key, value, details, previous) => reported.push([id, key, value, details.source, previous])
instanceHooks.commit = (_, key, value, details) => reported.push(['commit', key, value, details.source])
instanceHooks.cancel = (_, key, source) => reported.push(['cancel', key, source])
afterEach(() => reported.splice(0))

const press = { reason: 'trigger-press', source: 'mouse' } as const

test('a change that the page cancels leaves everything as it was', () => {
  const instance = instanceOf({ onOpenChange: (_: boolean, details: ChangeDetails) => details.cancel() })
  expect(instance.api.change('open', true, press)).toBe(false)
  expect(withSource('agent', () => instance.api.change('open', true, { reason: 'imperative' }))).toBe(false)
  expect(instance.get().open).toBe(false)
  expect(reported).toEqual([
    ['cancel', 'open', 'mouse'],
    ['cancel', 'open', 'agent'],
  ])
})

test('a controlled key changes when the page passes its value, as the doing of who asked for it', () => {
  const asked: boolean[] = []
  const options = { open: false, onOpenChange: (open: boolean) => asked.push(open) }
  const instance = instanceOf(options)
  const written: string[] = []
  instance.subscribe(() => written.push(changeSource('trigger-press')))
  expect(instance.api.change('open', true, press)).toBe(true)
  expect(instance.get().open).toBe(false)
  instance.setOptions({ ...options, open: true })
  instance.setOptions({ ...options, open: false })
  expect({ asked, written }).toEqual({ asked: [true], written: ['mouse', 'programmatic'] })
  expect(reported).toEqual([['a', 'open', true, 'mouse', false]])
})

test('a page that answers inside its callback answers once', () => {
  const options = {
    open: false,
    onOpenChange: (open: boolean) => instance.setOptions({ ...options, open }),
  }
  const instance = instanceOf(options)
  const written: string[] = []
  instance.subscribe(() => written.push(changeSource('trigger-press')))
  instance.api.change('open', true, press)
  instance.setOptions({ ...options, open: true, value: ['a'] })
  expect(written).toEqual(['mouse', 'programmatic'])
})

test('of changes within each other the newest wins, and the same one again is refused', () => {
  const results: boolean[] = []
  const instance = instanceOf({
    onValueChange: (value: readonly string[]) => {
      if (value[0] !== 'a') return
      results.push(instance.api.change('value', ['a'], press), instance.api.change('value', ['b'], press))
    },
  })
  expect(instance.api.change('value', ['a'], press)).toBe(true)
  expect(instance.get().value).toEqual(['b'])
  expect(results).toEqual([false, true])
  expect(instance.api.change('value', ['b'], press)).toBe(false)
})

test('asking for the current value during a change calls the change off', () => {
  const instance = instanceOf({ onOpenChange: () => instance.api.change('open', false, press) })
  instance.api.change('open', true, press)
  expect(instance.get().open).toBe(false)
})

test('an error of the page reaches who asked, and the next change works', () => {
  let isBroken = true
  const instance = instanceOf({
    onOpenChange: () => {
      if (isBroken) throw new Error('broken page')
    },
  })
  expect(() => instance.api.change('open', true, press)).toThrow('broken page')
  isBroken = false
  expect(instance.api.change('open', true, press)).toBe(true)
  expect(changeSource('press')).toBe('programmatic')
})

test('an ended interaction is reported, but not what ends with the component', () => {
  const commits: unknown[] = []
  const instance = instanceOf({
    onValueCommit: (value: unknown, details: { source: string }) => commits.push([value, details.source]),
  })
  instance.api.commit('value', ['a'], { reason: 'drag', source: 'agent' })
  instance.destroy()
  expect(commits).toEqual([[['a'], 'programmatic']])
  expect(reported).toEqual([['commit', 'value', ['a'], 'programmatic']])
})

test.each([
  ['nobody at work', undefined, 'press', 'programmatic'],
  ['an agent at work', 'agent', 'reset', 'agent'],
  ['a person at work', 'touch', 'press', 'touch'],
  ['a person at work, but nobody’s doing', 'touch', 'reset', 'programmatic'],
] as const)('%s', (_, source, reason, expected) => {
  const synthetic = new Event('click')
  const sources = () => [changeSource(reason), eventSource(reason, synthetic)]
  expect(source ? withSource(source, sources) : sources()).toEqual([expected, expected])
})

function instanceOf(options: object) {
  return select({ id: 'a', ...options })
}
