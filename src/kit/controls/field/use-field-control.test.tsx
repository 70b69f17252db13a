import { useContext } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { InputRoot } from '#kit/text-entry/text-roots.tsx'
import { TokenInputEditor, TokenInputRoot } from '#kit/text-entry/token-input/token-input-parts.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { enclosingField } from './testing/enclosing-field.ts'
import { FieldContext, fieldControlRender, useFieldControl } from './use-field-control.tsx'

const field = page.getByRole('textbox')

test('a control is named, described and marked by the field around it', async () => {
  const { store, field: around } = enclosingField({ descriptions: ['help'] })
  render(
    <FieldContext value={around}>
      <InputRoot aria-describedby="own" />
    </FieldContext>,
  )
  await expect.element(field).toHaveAttribute('name', 'field')
  await expect.element(field).toHaveAttribute('id', 'field-control')
  await expect.element(field).toHaveAttribute('aria-labelledby', 'label')
  await expect.element(field).toHaveAttribute('data-valid')
  store.set({ validity: { valid: false, flags: ['valueMissing'], message: 'Missing' }, errors: ['error'] })
  await expect.element(field).toHaveAttribute('aria-describedby', 'own help error')
  await expect.element(field).toHaveAttribute('aria-invalid', 'true')
  await expect.element(field).not.toHaveAttribute('data-valid')
})

test('a name of the page holds, one of the kit gives way', async () => {
  const Control = ({ name, label }: { name?: string; label?: string }) => {
    const control = useFieldControl(useContext(FieldContext))
    const draw = fieldControlRender(control, 'input', <input aria-describedby="inner" />, <output />)
    return typeof draw === 'function'
      ? draw({ 'aria-labelledby': name, 'aria-label': label, 'data-slot': 'own' }, {})
      : null
  }
  render(
    <FieldContext value={enclosingField({ descriptions: ['help'] }).field}>
      <Control name="ui-sdk-1" />
      <Control name="ui-sdk-1 mine" />
      <Control label="How long" />
    </FieldContext>,
  )
  const names = field.elements().map(element => element.getAttribute('aria-labelledby'))
  expect(names).toEqual(['label', 'ui-sdk-1 mine', null])
  const [first] = field.elements()
  expect(first?.getAttribute('aria-describedby')).toBe('inner help')
  expect(first?.nextElementSibling?.localName).toBe('output')
})

test('a disabled field disables what is written in it', async () => {
  render(
    <FieldContext value={enclosingField({ disabled: true }).field}>
      <TokenInputRoot>
        <TokenInputEditor />
      </TokenInputRoot>
    </FieldContext>,
  )
  await expect.element(field).toHaveAttribute('contenteditable', 'false')
  await expect.element(field).toHaveAttribute('data-disabled')
})
