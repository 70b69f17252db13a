import { expect, test } from 'vitest'
import { bindPart } from './bind-part.ts'
import { defineComponent } from '../declaring/define-component.ts'
import { directAttrs, liveAttrs } from './live-attributes.ts'

const names = ['aria-labelledby', 'aria-controls']
const field = defineComponent({
  name: 'field',
  state: () => ({ label: 'kit' as string | null }),
  api: () => ({}),
  slots: define => ({
    control: define({
      attrs: ({ label }) => ({ 'aria-labelledby': label, 'aria-controls': label }),
      direct: directAttrs(names),
    }),
    trigger: define({ live: liveAttrs(({ label }) => ({ 'data-trigger': label })) }),
    value: define({ live: liveAttrs(({ label }) => ({ 'data-value': label })) }),
  }),
})

test.each([
  ['follow the state', 'kit', ['next next', ' ', 'kit kit']],
  ['leave a name of the page’s own', 'page', ['page next', 'page ', 'page kit']],
])('attributes written directly %s', (_, rendered, expected) => {
  const instance = field({ id: 'a' })
  const element = document.createElement('button')
  element.setAttribute('aria-labelledby', rendered)
  element.setAttribute('aria-controls', 'kit')
  const unbind = bindPart(instance.part('control'), element, { by: 'framework', attaches: 'all' })
  const shown = ['next', null, 'kit'].map(label => {
    instance.store.set({ label })
    return names.map(name => element.getAttribute(name)).join(' ')
  })
  expect(shown).toEqual(expected)
  unbind()
})

test('an element that is two parts of a component shows the attributes of both', () => {
  const instance = field({ id: 'a' })
  const element = document.createElement('button')
  const [unbindValue, unbindTrigger] = ['value', 'trigger'].map(slot => bindPart(instance.part(slot), element))
  instance.store.set({ label: 'next' })
  expect(element.outerHTML).toBe('<button data-value="next" data-trigger="next"></button>')
  unbindValue?.()
  expect(element.outerHTML).toBe('<button data-trigger="next"></button>')
  unbindTrigger?.()
})
