import { expect, test } from 'vitest'
import { createController } from './controller.ts'
import { kind } from './declaration.ts'
import { defineComponent } from './define-component.ts'
import { startInstance, stopInstance } from './lifecycle.ts'

const popover = defineComponent({
  name: 'popover',
  options: { controller: kind<object>('value') },
  state: () => ({ open: false }),
  api: ({ store }) => ({
    label: 'Popover',
    setOpen: (open: boolean) => {
      store.set({ open })
      return open
    },
    subscribe: (listener: () => void) => store.subscribe(listener),
    internal: {},
  }),
  slots: () => ({}),
})
type PopoverApi = ReturnType<typeof popover>['api']

test('stands for the api of a component that comes and goes', async () => {
  const controller = createController<PopoverApi>()
  const { setOpen } = controller
  expect([setOpen(true), 'setOpen' in controller]).toEqual([undefined, false])
  const instance = popover({ id: 'a', controller })
  startInstance(instance)
  expect([setOpen(true), instance.get().open, controller.label]).toEqual([true, true, 'Popover'])
  expect(controller.setOpen).toBe(setOpen)
  expect(Object.keys(controller)).toEqual(['label', 'setOpen', 'subscribe'])
  expect(['setOpen', 'internal', 'toString'].filter(name => name in controller)).toEqual(['setOpen'])
  // It can be awaited without being called.
  expect(await Promise.resolve(controller)).toBe(controller)
  stopInstance(instance)
  expect([setOpen(false), instance.get().open]).toEqual([undefined, true])
})

test('listeners follow it from one api to the next', () => {
  const controller = createController<PopoverApi>()
  let calls = 0
  const listener = () => calls++
  const stop = controller.subscribe(listener)
  controller.subscribe(listener)
  const [first, second] = [popover({ id: 'a' }), popover({ id: 'b' })]
  startInstance(first)
  startInstance(second)
  first.setOptions({ controller })
  expect(calls).toBe(1)
  second.setOptions({ controller })
  first.setOptions({})
  expect(calls).toBe(2)
  first.api.setOpen(true)
  second.api.setOpen(true)
  expect(calls).toBe(3)
  stop()
  stopInstance(second)
  expect(calls).toBe(3)
})
