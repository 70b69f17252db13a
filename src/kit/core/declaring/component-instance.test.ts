import { expect, test } from 'vitest'
import { subscribePart } from '../parts/bind-part.ts'
import { kind } from './declaration.ts'
import { defineComponent } from './define-component.ts'
import { deriveFromOptions, deriveFromState } from './derive.ts'
import { instanceHooks } from './instance-hooks.ts'
import { onStart, startInstance, stopInstance } from './lifecycle.ts'

/** A component that notes what happens to it. */
const noted = (name: string, log: string[]) =>
  defineComponent({
    name,
    options: { open: 'boolean', sleepy: 'boolean' },
    state: options => ({ open: options.open ?? false }),
    sync: options => (options.open === undefined ? {} : { open: options.open }),
    asleep: options => (options.sleepy ?? false) && options.open === undefined,
    api: context => {
      log.push(`${name} made`)
      onStart(() => {
        log.push(`${name} starts`)
        return () => log.push(`${name} stops`)
      })
      context.onDestroy(() => log.push(`${name} ends`))
      context.onDestroy(() => log.push(`${name} has ended`))
      return { isOpen: () => context.store.get().open }
    },
    slots: () => ({}),
  })

test('a sleeping component gets its api when somebody first asks for it', () => {
  const log: string[] = []
  const instance = noted('popover', log)({ id: 'a', sleepy: true })
  startInstance(instance)
  expect(log).toEqual([])
  expect(instance.api.isOpen()).toBe(false)
  expect(instance.api).toBe(instance.api)
  expect(log).toEqual(['popover made', 'popover starts'])
})

test('options that leave no room for sleep wake a component, others change nothing and tell nobody', () => {
  const log: string[] = []
  const instance = noted('popover', log)({ id: 'a', sleepy: true })
  instance.subscribe(() => log.push('changed'))
  instance.setOptions({ sleepy: true })
  expect(log).toEqual([])
  instance.setOptions({ sleepy: true, open: true })
  instance.setOptions({ sleepy: true, open: true })
  expect(log).toEqual(['popover made', 'changed'])
  expect(instance.options.id).toBe('a')
})

test('starts, stops and starts again, and ends once', () => {
  const log: string[] = []
  instanceHooks.add = () => {
    log.push('known')
    return () => log.push('forgotten')
  }
  const instance = noted('dialog', log)({ id: 'a' })
  startInstance(instance)
  startInstance(instance)
  stopInstance(instance)
  startInstance(instance)
  instance.destroy()
  instance.destroy()
  startInstance(instance)
  instanceHooks.add = undefined
  const cycle = ['starts', 'known', 'stops', 'forgotten']
  expect(log.map(line => line.replace('dialog ', ''))).toEqual(['made', ...cycle, ...cycle, 'ends', 'has ended'])
})

test('what is made inside another component starts and stops with it', () => {
  const log: string[] = []
  const inner = noted('inner', log)
  const outer = defineComponent({
    name: 'outer',
    state: () => ({}),
    api: context => ({ inner: inner({ id: `${context.id}-inner` }) }),
    slots: () => ({}),
  })
  const instance = outer({ id: 'a' })
  expect(log).toEqual(['inner made'])
  startInstance(instance)
  stopInstance(instance)
  expect(log).toEqual(['inner made', 'inner starts', 'inner stops'])
})

test('derives state from options and from other state', () => {
  const box = defineComponent({
    name: 'box',
    options: { width: 'number', unit: 'string' },
    state: () => ({ width: 1, area: 1, label: '' }),
    sync: options => (options.width === undefined ? {} : { width: options.width }),
    api: context => {
      deriveFromOptions(context, ['label'], ({ width }, _, { unit = 'cm' }) => ({ label: `${width} ${unit}` }))
      deriveFromState(context, ['area'], ({ width }) => ({ area: width * width }))
      return {}
    },
    slots: () => ({}),
  })
  const instance = box({ id: 'a' })
  const renders: object[] = []
  instance.subscribe(() => renders.push(instance.get()))
  expect(instance.preview({ width: 3 })).toEqual({ width: 3, area: 9, label: '3 cm' })
  instance.setOptions({ width: 3, unit: 'm' })
  expect(renders).toEqual([{ width: 3, area: 9, label: '3 m' }])
  instance.store.set({ width: 4 })
  expect(instance.get()).toEqual({ width: 4, area: 16, label: '3 m' })
  instance.setOptions({ width: 4, unit: 'm' })
  expect(instance.preview({ width: 4, unit: 'm' })).toBeUndefined()
})

test('parts are told apart by id, then by value', () => {
  const list = defineComponent({
    name: 'list',
    options: { itemToValue: kind<(value: unknown) => string>('value') },
    state: () => ({}),
    api: () => ({}),
    slots: define => ({ item: define({ props: { value: 'key' } }) }),
  })
  const instance = list({ id: 'a' })
  const keys = [{}, { value: null }, { value: 0 }, { id: 'x', value: 0 }].map(props => instance.part('item', props).key)
  expect(keys).toEqual(['', '', '0', 'x'])
  const values = [undefined, 'a', 1, { value: 2 }, { id: 'c' }, { value: {}, id: 3 }]
  expect(values.map(value => instance.keyOf(value))).toEqual(['', 'a', '1', '2', 'c', '3'])
  expect(() => instance.part('itme')).toThrow('The list component has no itme part.')
})

test('a part that nothing holds is gone after the turn, and comes back as the last', async () => {
  const instance = noted('popover', [])({ id: 'a' })
  instance.use({ slots: { item: {} } })
  const first = instance.part('item', { id: '1' }, true)
  instance.part('item', { id: '2' })
  await Promise.resolve()
  expect(instance.owner.parts.list().map(part => part.key)).toEqual(['2'])
  const again = instance.part('item', { id: '1' })
  expect(again).not.toBe(first)
  expect(instance.owner.parts.list().map(part => part.key)).toEqual(['2', '1'])
})

test('a part that is taken up again after the turn is listed once, as the last', async () => {
  const instance = noted('popover', [])({ id: 'a' })
  instance.use({ slots: { item: {} } })
  const [first] = ['1', '2', '3'].map(id => instance.part('item', { id }, true))
  for (const id of ['2', '3']) subscribePart(instance.part('item', { id }), () => {})
  await Promise.resolve()
  if (first) subscribePart(first, () => {})
  expect(instance.owner.parts.list().map(part => part.key)).toEqual(['2', '3', '1'])
  expect(instance.owner.parts.inSlot('item').map(part => part.key)).toEqual(['2', '3', '1'])
})

test('finds parts among many as among few', () => {
  const instance = noted('popover', [])({ id: 'a' })
  instance.use({ slots: { item: {}, other: {} } })
  const keys = Array.from({ length: 20 }, (_, index) => String(index))
  const parts = keys.map(id => instance.part(Number(id) % 2 ? 'item' : 'other', { id }))
  expect(keys.map(id => instance.part(Number(id) % 2 ? 'item' : 'other', { id }))).toEqual(parts)
  for (const part of parts.slice(0, 15)) instance.owner.parts.drop(part)
  expect(instance.owner.parts.inSlot('item').map(part => part.key)).toEqual(['15', '17', '19'])
  expect(instance.owner.parts.get('item', '1')).toBeUndefined()
})
