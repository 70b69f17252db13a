import { type ReactNode, useContext, useMemo } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { createStore } from '#kit/core/store.ts'
import { InputRoot } from '#kit/text-entry/text-roots.tsx'
import { TokenInputEditor, TokenInputRoot } from '#kit/text-entry/token-input/token-input-parts.tsx'
import { render } from '#src/lib/testing/render.tsx'
import type { FieldState } from './field-control-attributes.ts'
import { FieldContext, fieldControlRender, useFieldControl } from './use-field-control.tsx'

const state: FieldState = {
  disabled: false,
  name: undefined,
  external: undefined,
  focused: false,
  revealed: true,
  formDisabled: false,
  validity: { valid: true, flags: [], message: '' },
  labels: ['label'],
  descriptions: ['help'],
  errors: [],
  bound: true,
  controlId: null,
  labelable: true,
  namedByContent: false,
  required: false,
}
const field = page.getByRole('textbox')

/** What a field gives its controls, without the field. */
function showField(children: ReactNode, given: Partial<FieldState> = {}, disabled = false) {
  const store = createStore({ ...state, ...given })
  const handle = {
    get state() {
      return store.get()
    },
    instance: { id: 'f', get: () => store.get(), subscribe: (listener: () => void) => store.subscribe(listener) },
  }
  const Field = () => {
    const value = useMemo(() => ({ handle, name: 'email', disabled }), [])
    return <FieldContext value={value}>{children}</FieldContext>
  }
  render(<Field />)
  return store
}

test('a control is named, described and marked by the field around it', async () => {
  const store = showField(<InputRoot aria-describedby="own" />)
  await expect.element(field).toHaveAttribute('name', 'email')
  await expect.element(field).toHaveAttribute('id', 'f-control')
  await expect.element(field).toHaveAttribute('aria-labelledby', 'label')
  await expect.element(field).toHaveAttribute('data-valid')
  store.set({ validity: { valid: false, flags: ['valueMissing'], message: 'Missing' }, errors: ['error'] })
  await expect.element(field).toHaveAttribute('aria-describedby', 'own help error')
  await expect.element(field).toHaveAttribute('aria-invalid', 'true')
  await expect.element(field).not.toHaveAttribute('data-valid')
})

test('a name of the page holds, one of the kit gives way', async () => {
  const Control = ({ name }: { name: string }) => {
    const control = useFieldControl(useContext(FieldContext))
    const draw = fieldControlRender(control, 'input', <input aria-describedby="inner" />, <output />)
    return typeof draw === 'function' ? draw({ 'aria-labelledby': name, 'data-slot': 'own' }, {}) : null
  }
  showField(
    <>
      <Control name="ui-sdk-1" />
      <Control name="ui-sdk-1 mine" />
    </>,
  )
  const names = field.elements().map(element => element.getAttribute('aria-labelledby'))
  expect(names).toEqual(['label', 'ui-sdk-1 mine'])
  const [first] = field.elements()
  expect(first?.getAttribute('aria-describedby')).toBe('inner help')
  expect(first?.nextElementSibling?.localName).toBe('output')
})

test('a disabled field disables what is written in it', async () => {
  showField(
    <TokenInputRoot>
      <TokenInputEditor />
    </TokenInputRoot>,
    { disabled: true },
    true,
  )
  await expect.element(field).toHaveAttribute('contenteditable', 'false')
  await expect.element(field).toHaveAttribute('data-disabled')
})
