import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { InputRoot } from '#kit/text-entry/text-roots.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { FieldDescription, FieldError, FieldLabel, FieldLegend, FieldRoot, FieldSet } from './field-parts.tsx'

const field = (name: string) => page.getByRole('textbox', { name })
const errors = () => [...document.querySelectorAll('[data-slot="field-error"]')].map(error => error.textContent)
const spoken = () => document.querySelector('[data-ui-sdk-announcer=""]')?.textContent ?? ''
const nextTask = () => new Promise(resolve => setTimeout(resolve))

test('an empty form shows both errors, and takes the person to the first', async () => {
  let bubbles = 0
  const { host } = render(
    <form onInvalid={event => (bubbles += event.defaultPrevented ? 0 : 1)}>
      {['First', 'Second'].map(name => (
        <FieldRoot key={name} data-testid={name}>
          <FieldLabel>{name}</FieldLabel>
          <FieldDescription>Help</FieldDescription>
          <input required aria-describedby="own" />
          <FieldError />
        </FieldRoot>
      ))}
      <button>Send</button>
    </form>,
  )
  const first = field('First')
  expect(errors()).toEqual([])
  await userEvent.click(page.getByRole('button'))
  await expect.poll(errors).toHaveLength(2)
  await expect.element(first).toHaveFocus()
  expect(bubbles).toBe(0)
  await expect.element(first).toHaveAttribute('aria-invalid', 'true')
  await expect.element(first).toHaveAttribute('data-invalid')
  const root = page.getByTestId('First')
  const ids = [...root.element().querySelectorAll('p, [data-slot="field-error"]')].map(({ id }) => id)
  await expect.element(first).toHaveAttribute('aria-describedby', ['own', ...ids].join(' '))
  expect(ids.at(-1)).toMatch(/-error$/)

  await userEvent.type(first, 'x')
  await expect.element(root).toHaveAttribute('data-valid')
  expect(errors()).toHaveLength(1)
  host.querySelector('form')?.reset()
  await expect.poll(errors).toEqual([])
  await expect.element(root).not.toHaveAttribute('data-valid')
})

test('without errors of the page, the browser tells of the first control only', async () => {
  const shown: string[] = []
  render(
    <form
      onInvalid={event => {
        if (!event.defaultPrevented && event.target instanceof HTMLInputElement) shown.push(event.target.name)
      }}
    >
      <FieldRoot name="first">
        <InputRoot required />
        <FieldError />
      </FieldRoot>
      <FieldRoot name="second">
        <input required />
      </FieldRoot>
      <button>Send</button>
    </form>,
  )
  await userEvent.click(page.getByRole('button'))
  await expect.poll(errors).toHaveLength(1)
  expect(shown).toEqual([])
  await userEvent.type(page.getByRole('textbox').first(), 'x')
  await userEvent.click(page.getByRole('button'))
  expect(shown).toEqual(['second'])
})

test('errors are read out when they come while the person types, and once', async () => {
  const Field = ({ error }: { readonly error?: string }) => (
    <FieldRoot invalid={error !== undefined}>
      <input />
      <FieldError>{error}</FieldError>
    </FieldRoot>
  )
  const { rerender } = render(<Field error="There from the start" />)
  await nextTask()
  expect(spoken()).toBe('')
  rerender(<Field />)
  rerender(<Field error="Too  short" />)
  await expect.poll(spoken).toBe('Too short')
  rerender(<Field error="Too short" />)
  rerender(<Field error="Taken" />)
  await expect.poll(spoken).toBe('Taken')
})

test('an error may wait for one flag of the browser, or for the page', async () => {
  const Field = ({ invalid }: { readonly invalid?: boolean }) => (
    <form>
      <FieldRoot invalid={invalid}>
        <input required />
        <FieldError match="typeMismatch">No address</FieldError>
        <FieldError match="valueMissing">Missing</FieldError>
        <FieldError match>Always</FieldError>
      </FieldRoot>
      <button>Send</button>
    </form>
  )
  const { rerender } = render(<Field />)
  expect(errors()).toEqual(['Always'])
  await userEvent.click(page.getByRole('button'))
  await expect.poll(errors).toEqual(['Missing', 'Always'])
  const ids = new Set([...document.querySelectorAll('[data-slot="field-error"]')].map(({ id }) => id))
  expect(ids.size).toBe(2)
  rerender(<Field invalid />)
  await expect.poll(errors).toEqual(['Always'])
  await expect.element(page.getByRole('textbox')).toHaveAttribute('aria-invalid', 'true')
})

test('the label presses what the browser does not tie to it', async () => {
  const pressed: string[] = []
  render(
    <>
      <FieldRoot>
        <FieldLabel>Repository</FieldLabel>
        <button data-slot="file-input-trigger" onClick={() => pressed.push('button')}>
          Choose…
        </button>
      </FieldRoot>
      <FieldRoot>
        <FieldLabel>
          Size <a href="#help">Help</a>
        </FieldLabel>
        <div role="slider" tabIndex={0} aria-valuenow={1} />
      </FieldRoot>
    </>,
  )
  const button = page.getByRole('button', { name: 'Repository Choose…' })
  await expect.element(button).toBeVisible()
  await userEvent.click(page.getByText('Repository'))
  expect(pressed).toEqual(['button'])
  const slider = page.getByRole('slider', { name: 'Size Help' })
  await userEvent.click(page.getByText('Help'))
  expect(location.hash).toBe('#help')
  await expect.element(slider).not.toHaveFocus()
  await userEvent.click(page.getByText('Size'))
  await expect.element(slider).toHaveFocus()
})

test('a control keeps the name that the page gave it', async () => {
  render(
    <FieldRoot>
      <FieldLabel>Pause joins</FieldLabel>
      <input aria-label="How long" />
    </FieldRoot>,
  )
  await expect.element(page.getByRole('textbox')).toHaveAttribute('id')
  await expect.element(page.getByRole('textbox')).toHaveAccessibleName('How long')
})

test('a control that leaves the field gets back what it had', async () => {
  const { host } = render(
    <FieldRoot name="city" disabled>
      <FieldLabel>City</FieldLabel>
      <input aria-describedby="own" />
    </FieldRoot>,
  )
  const input = host.querySelector('input') as HTMLInputElement
  const plain = '<input aria-describedby="own">'
  await expect.element(field('City')).toBeDisabled()
  expect(input.name).toBe('city')
  host.append(input)
  await expect.poll(() => input.outerHTML).toBe(plain)
})

test('a fieldset names and disables what stands in it', async () => {
  render(
    <FieldSet disabled>
      <FieldLegend>Address</FieldLegend>
      <FieldDescription>Where you live</FieldDescription>
      <FieldRoot data-testid="field">
        <FieldLabel>City</FieldLabel>
        <InputRoot />
        <FieldDescription>Its name</FieldDescription>
      </FieldRoot>
    </FieldSet>,
  )
  const group = page.getByRole('group', { name: 'Address' })
  await expect.element(group).toHaveAccessibleDescription('Where you live')
  await expect.element(field('City')).toHaveAccessibleDescription('Its name')
  await expect.element(page.getByTestId('field')).toHaveAttribute('data-disabled')
  await expect.element(field('City')).toBeDisabled()
  await expect.element(field('City')).not.toHaveAttribute('disabled')
})

test('outside a field the parts are plain elements', () => {
  const { host } = render(
    <>
      <FieldLabel>Label</FieldLabel>
      <FieldError>Hidden</FieldError>
      <FieldError match>Shown</FieldError>
    </>,
  )
  expect(host.innerHTML).toBe('<label data-slot="field-label">Label</label><div data-slot="field-error">Shown</div>')
})
