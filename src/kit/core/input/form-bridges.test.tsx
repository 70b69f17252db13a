import { afterEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { watchFieldsetDisabled } from './fieldset-disabled.ts'
import { bridgeNativeCheckbox, bridgeNativeInput, visuallyHiddenStyle } from './form-bridges.ts'
import { dispatchInputEvents, implicitSubmit } from './form-events.ts'
import { labelByLegend } from './native-labels.ts'
import { createStore } from '../state/store.ts'

const cleanups: (() => void)[] = []
afterEach(() => cleanups.splice(0).forEach(end => end()))

function mount(html: string) {
  const host = document.body.appendChild(document.createElement('div'))
  host.innerHTML = html
  cleanups.push(() => host.remove())
  return <E extends Element = HTMLElement>(selector: string): E => {
    const element = host.querySelector<E>(selector)
    if (!element) throw new Error(`no ${selector}`)
    return element
  }
}
const nextTask = () => new Promise(resolve => setTimeout(resolve))

test('a label presses and names a switch that the browser does not know as a control', async () => {
  const find = mount(`
    <form>
      <label for="native">Dark mode</label>
      <div role="switch" tabindex="0"></div>
      <input id="native" type="checkbox" name="dark" style="${visuallyHiddenStyle}">
    </form>`)
  const control = find('[role=switch]')
  const checkbox = find<HTMLInputElement>('input')
  const store = createStore({ checked: false, formDisabled: false })
  cleanups.push(
    bridgeNativeCheckbox(checkbox, {
      checked: () => store.get().checked,
      indeterminate: () => false,
      control: () => control,
      subscribe: listener => store.subscribe(listener),
      focus: () => control.focus(),
      activate: () => store.set({ checked: !store.get().checked }),
      reset: () => store.set({ checked: false }),
      disabled: formDisabled => store.set({ formDisabled }),
    }),
  )
  await userEvent.click(find('label'))
  expect(store.get().checked).toBe(true)
  expect(document.activeElement).toBe(control)
  await nextTask()
  expect(new FormData(find<HTMLFormElement>('form')).get('dark')).toBe('on')
  expect(control.getAttribute('aria-labelledby')).toBe(find('label').id)
  expect(find('label').id).toMatch(/^ui-sdk-native-label-\d+$/)

  find<HTMLFormElement>('form').reset()
  await nextTask()
  expect(store.get().checked).toBe(false)
  expect(checkbox.checked).toBe(false)
})

test('a hidden field follows its control and hands back what its form does', async () => {
  const find = mount('<form><fieldset><input type="hidden" name="size"></fieldset></form>')
  const store = createStore({ value: 'small', formDisabled: false })
  const field = find<HTMLInputElement>('input')
  cleanups.push(
    bridgeNativeInput(field, {
      value: () => store.get().value,
      subscribe: listener => store.subscribe(listener),
      focus: () => {},
      reset: () => store.set({ value: 'medium' }),
      disabled: formDisabled => store.set({ formDisabled }),
    }),
  )
  expect(field.value).toBe('small')
  store.set({ value: 'large' })
  expect(field.value).toBe('large')
  find<HTMLFormElement>('form').reset()
  await nextTask()
  expect(field.value).toBe('medium')
  find<HTMLFieldSetElement>('fieldset').disabled = true
  await expect.poll(() => store.get().formDisabled).toBe(true)
})

test('a fieldset disables what it holds, except in its first legend', async () => {
  const find = mount(`
    <fieldset disabled>
      <legend><b></b></legend>
      <legend><i></i></legend>
      <fieldset><legend><u></u></legend></fieldset>
    </fieldset>`)
  const seen: string[] = []
  for (const name of ['b', 'i', 'u']) {
    cleanups.push(watchFieldsetDisabled(find(name), disabled => seen.push(`${name} ${disabled}`)))
  }
  expect(seen).toEqual(['b false', 'i true', 'u true'])
  find<HTMLFieldSetElement>('fieldset').disabled = false
  await expect.poll(() => seen.slice(3)).toEqual(['i false', 'u false'])
})

test('a group takes the name of its set, unless the page names it', async () => {
  const find = mount(`
    <fieldset>
      <legend id="size">Size</legend>
      <div data-slot="field-set"><legend>Inner</legend></div>
      <section></section><nav aria-labelledby="own"></nav><aside aria-label="Own"></aside>
    </fieldset>`)
  for (const name of ['section', 'nav', 'aside']) cleanups.push(labelByLegend(find(name)))
  await Promise.resolve()
  expect(find('section').getAttribute('aria-labelledby')).toBe('size')
  expect(find('nav').getAttribute('aria-labelledby')).toBe('own')
  expect(find('aside').hasAttribute('aria-labelledby')).toBe(false)

  find('section').setAttribute('aria-label', 'Own')
  find('section').dispatchEvent(new FocusEvent('focusin'))
  expect(find('section').hasAttribute('aria-labelledby')).toBe(false)
})

test('tells the form of a change at the end of the turn, if the control is still there', async () => {
  const find = mount('<form><input name="a"><input name="b"></form>')
  const seen: string[] = []
  for (const type of ['input', 'change']) {
    find('form').addEventListener(type, event => seen.push(`${type} ${(event.target as HTMLInputElement).name}`))
  }
  dispatchInputEvents(find('[name=a]'))
  dispatchInputEvents(find('[name=b]'))
  find('[name=b]').remove()
  expect(seen).toEqual([])
  await Promise.resolve()
  expect(seen).toEqual(['input a', 'change a'])
})

test.each([
  { fields: '<input>', submits: true },
  { fields: '<input><input type="email">', submits: false },
  { fields: '<input><input><button>Send</button>', submits: true },
  { fields: '<input><button disabled>Send</button>', submits: false },
  { fields: '<input><input type="image"><input>', submits: true },
])('submits like Enter: $fields', ({ fields, submits }) => {
  const form = mount(`<form>${fields}</form>`)<HTMLFormElement>('form')
  let count = 0
  form.addEventListener('submit', event => {
    event.preventDefault()
    count++
  })
  implicitSubmit(form)
  expect(count).toBe(submits ? 1 : 0)
})
