import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { bindPart } from './bind-part.ts'
import { defineComponent } from '../declaring/define-component.ts'

const log: string[] = []
const popover = defineComponent({
  name: 'popover',
  state: () => ({ open: false }),
  asleep: () => true,
  api: ({ store }) => {
    log.push('awake')
    return { toggle: () => store.set({ open: !store.get().open }) }
  },
  slots: define => ({
    trigger: define({
      asleep: () => {
        log.push('asleep setup')
        return () => log.push('asleep end')
      },
      bind: () => {
        log.push('setup')
        return () => log.push('end')
      },
      press: view => view.api.toggle(),
      on: { keydown: event => log.push(`key ${event.key}`) },
    }),
  }),
})

function showTrigger() {
  const instance = popover({ id: 'a' })
  const element = document.body.appendChild(document.createElement('button'))
  const unbind = bindPart(instance.part('trigger'), element)
  const end = () => {
    unbind()
    element.remove()
  }
  return { instance, element, end }
}

test('a sleeping component sets its parts up once it wakes', async () => {
  const gone = showTrigger()
  gone.end()
  expect(gone.instance.api).toBeDefined()
  expect(log.splice(0)).toEqual(['asleep setup', 'asleep end', 'awake'])

  const { instance, element, end } = showTrigger()
  expect(log.splice(0)).toEqual(['asleep setup'])
  await userEvent.click(element)
  expect(instance.get().open).toBe(true)
  end()
  expect(log.splice(0)).toEqual(['awake', 'setup', 'asleep end', 'end'])
})

test('keys of a composition and presses that somebody took don’t count', async () => {
  const { instance, element, end } = showTrigger()
  element.dispatchEvent(new KeyboardEvent('keydown', { key: 'a', isComposing: true }))
  element.dispatchEvent(new Event('keydown'))
  element.dispatchEvent(new KeyboardEvent('keydown', { key: 'b' }))
  const take = (event: Event) => event.preventDefault()
  document.addEventListener('click', take, { capture: true, once: true })
  await userEvent.click(element)
  expect(instance.get().open).toBe(false)
  end()
  expect(log.splice(0)).toEqual(['asleep setup', 'key b', 'asleep end'])
})
