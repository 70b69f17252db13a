import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import { createController } from '#kit/core/declaring/controller.ts'
import { render } from '#src/lib/testing/render.tsx'
import { openTokenInput } from '../token-input/testing/open-token-input.tsx'
import { TokenInputEditor, TokenInputRoot } from '../token-input/token-input-parts.tsx'
import type { TriggerMenuApi } from './trigger-menu-api.ts'
import {
  TriggerMenuContent,
  TriggerMenuItem,
  TriggerMenuList,
  TriggerMenuRoot,
  type TriggerMenuRootProps,
} from './trigger-menu-parts.tsx'
import { triggerMenu } from './trigger-menu.ts'
import type { TriggerRule } from './trigger-rule.ts'

const { Empty, Hint, Input, Status } = bindParts(triggerMenu, {
  empty: 'div',
  hint: 'div',
  input: 'textarea',
  status: 'div',
})

const people: TriggerRule = { char: '@', items: ['Ada', 'Adele', { value: 'u3', label: 'Bob', disabled: true }, 'Eve'] }
const command: TriggerRule = {
  char: '/',
  boundary: 'start',
  items: [{ value: 'gif', label: 'gif', arguments: [{ name: 'search', hint: 'what to find', required: true }] }],
}
const triggers = [people, command]

const list = page.getByRole('listbox')
const highlighted = () => document.querySelector('[role=option][data-highlighted]')?.textContent
const options = () => [...document.querySelectorAll('[role=option]:not([hidden])')].map(option => option.textContent)

function open(props: TriggerMenuRootProps = {}, editor: Parameters<typeof openTokenInput>[0] = {}) {
  const menu = createController<TriggerMenuApi>()
  const sent: unknown[] = []
  const input = openTokenInput({
    onSubmit: value => sent.push(value),
    ...editor,
    children: <TriggerMenuRoot controller={menu} triggers={triggers} {...props} />,
  })
  input.input.focus()
  return { ...input, menu, sent }
}

test('a chosen person becomes a token, and Enter sends only without suggestions', async () => {
  const { element, press, sent } = open()
  await press('Hi @a')
  await expect.element(list).toBeVisible()
  expect([options(), highlighted()]).toEqual([['Ada', 'Adele'], 'Ada'])
  expect(element.getAttribute('aria-controls')).toBe(list.element().id)
  expect(element.hasAttribute('aria-activedescendant')).toBe(false)

  await press('{ArrowDown}')
  expect(element.getAttribute('aria-activedescendant')).toBe(document.querySelector('[data-highlighted]')?.id)
  await press('{ArrowDown}')
  expect(highlighted()).toBe('Ada')
  expect(await press('{Enter>3/}')).toBe('Hi [Ada] ')
  await expect.element(list).not.toBeInTheDocument()
  expect([sent, element.hasAttribute('aria-controls')]).toEqual([[], false])
  await press('{Enter}')
  expect(sent).toHaveLength(1)
})

test('a choice that fails sends nothing half typed', async () => {
  const noted = vi.fn((event: ErrorEvent) => {
    event.preventDefault()
    event.stopImmediatePropagation()
  })
  window.addEventListener('error', noted, { capture: true, once: true })
  const { press, sent } = open({
    onSelect: () => {
      throw new Error('no')
    },
  })
  await press('@a')
  await expect.element(list).toBeVisible()
  expect(await press('{Enter}')).toBe('@a')
  expect([noted.mock.calls.length, sent]).toEqual([1, []])
})

test('a command that the page refuses is not sent half typed', async () => {
  const { press, sent } = open(
    { triggers: [{ char: '/', items: [{ value: 'clear', label: 'clear', after: 'submit' }] }] },
    { onValueChange: (_, { reason, cancel }) => reason === 'item-press' && cancel() },
  )
  await press('/cl')
  await expect.element(list).toBeVisible()
  expect(await press('{Enter}')).toBe('/cl')
  expect(sent).toEqual([])
})

test('a dismissed menu stays closed until it is asked for', async () => {
  const { press, text, element } = open()
  const escapes: boolean[] = []
  element.addEventListener('keydown', event => event.key === 'Escape' && escapes.push(event.defaultPrevented))
  await press('@')
  await expect.element(list).toBeVisible()
  await press('{Escape}')
  expect(escapes).toEqual([true])
  await press('ad')
  await expect.element(list).not.toBeInTheDocument()
  await press('{Control>} {/Control}')
  await expect.element(list).toBeVisible()
  expect(options()).toEqual(['Ada', 'Adele'])
  await userEvent.click(page.getByRole('option', { name: 'Adele' }))
  expect(text()).toBe('[Adele] ')
  expect(document.activeElement?.getAttribute('aria-label')).toBe('Message')
  await press('@')
  await expect.element(list).toBeVisible()
  await press('{ArrowLeft}')
  await expect.element(list).not.toBeInTheDocument()
})

test('the menu stands at its trigger', async () => {
  const { editor, press } = open()
  await press('Hello there @')
  await expect.element(list).toBeVisible()
  const { x = 0, y = 0, height = 0 } = editor.rectAt(12) ?? {}
  const popup = () => document.querySelector('[data-slot=trigger-menu-content]')?.getBoundingClientRect()
  await expect.poll(() => Math.round(popup()?.x ?? 0)).toBe(Math.round(x))
  expect(Math.round(popup()?.y ?? 0)).toBe(Math.round(y + height + 4))
})

test('a function is asked once the person rests, and only its last answer counts', async () => {
  const answers = new Map<string, (items: string[]) => void>()
  const items = vi.fn((query: string) => new Promise<string[]>(resolve => answers.set(query, resolve)))
  const { press } = open({ triggers: [{ char: '@', items }] })
  await press('@a')
  await vi.waitFor(() => expect(answers.has('a')).toBe(true))
  await press('d')
  await vi.waitFor(() => expect(answers.has('ad')).toBe(true))
  answers.get('ad')?.(['Zoe'])
  answers.get('a')?.(['Late'])
  await expect.poll(options).toEqual(['Zoe'])
  expect(await press('e{Enter}')).toBe('@ade')
  expect(items.mock.calls.length).toBeLessThanOrEqual(3)
})

test('suggestions may stand in the page as parts', async () => {
  const chosen: unknown[] = []
  const { press } = open({
    triggers: [{ char: '@' }],
    children: (
      <TriggerMenuContent>
        <TriggerMenuItem value="u1">Ada</TriggerMenuItem>
        <TriggerMenuItem value="u2" onSelect={value => chosen.push(value)}>
          Eve
        </TriggerMenuItem>
      </TriggerMenuContent>
    ),
  })
  await press('@e')
  await expect.poll(options).toEqual(['Eve'])
  expect(await press('{Enter}')).toBe('[Eve] ')
  expect(chosen).toEqual(['u2'])
})

test('suggestions that the page has only later are shown when they come, and told of once', async () => {
  const Page = ({ names }: { names: string[] }) => (
    <TokenInputRoot>
      <TokenInputEditor aria-label="Message" />
      <TriggerMenuRoot triggers={[{ char: '@', items: names.map(value => ({ value, label: value })) }]} />
    </TokenInputRoot>
  )
  const { rerender } = render(<Page names={[]} />)
  await userEvent.click(page.getByLabelText('Message'))
  await userEvent.keyboard('@')
  rerender(<Page names={['Ada']} />)
  await expect.poll(options).toEqual(['Ada'])
  rerender(<Page names={['Ada', 'Eve']} />)
  await expect.poll(options).toEqual(['Ada', 'Eve'])

  const status = page.getByText('2 suggestions')
  await expect.element(status).toBeInTheDocument()
  rerender(<Page names={['Ada', 'Eve']} />)
  await new Promise(resolve => setTimeout(resolve))
  // It would be gone for a moment if it were said again.
  expect(status.query()).not.toBeNull()
})

test('a menu that finds nothing closes', async () => {
  const { press } = open()
  await press('@a')
  await expect.element(list).toBeVisible()
  await press('x')
  await expect.element(list).not.toBeInTheDocument()
})

test('the page says that nothing matches', async () => {
  const { press } = open({
    children: (
      <TriggerMenuContent>
        <TriggerMenuList />
        <Empty>{({ empty }) => empty && 'Nobody'}</Empty>
        <Status text data-testid="status" />
      </TriggerMenuContent>
    ),
  })
  await press('@')
  await expect
    .element(page.getByTestId('status'))
    .toHaveTextContent('4 suggestions. Up and Down to choose, Enter to insert')
  await press('xy')
  await expect.element(page.getByText('Nobody')).toBeVisible()
  await expect.element(page.getByTestId('status')).toHaveTextContent('No matches')
  await press('{Backspace}{Backspace} @xy')
  await expect.element(page.getByText('Nobody')).toBeVisible()
})

test('a command asks for its arguments beside the caret', async () => {
  const { press } = open({ children: <Hint text data-testid="hint" /> })
  await press('/g')
  await expect.element(list).toBeVisible()
  expect(await press('{Enter}')).toBe('/gif ')
  await expect.element(list).not.toBeInTheDocument()
  await expect.element(page.getByTestId('hint')).toHaveTextContent('what to find')
  expect(await press('cats{Enter}')).toBe('[gif cats] ')
  await expect.element(page.getByTestId('hint')).not.toBeInTheDocument()
})

test('the menu also serves a native field, and opens for a button', async () => {
  const menu = createController<TriggerMenuApi>()
  render(
    <TriggerMenuRoot controller={menu} triggers={triggers}>
      <Input aria-label="Message" />
    </TriggerMenuRoot>,
  )
  const field = page.getByRole('textbox', { name: 'Message' })
  await userEvent.click(field)
  await userEvent.keyboard('Hi @ev{Tab}')
  await expect.element(field).toHaveValue('Hi @Eve ')
  void menu.open()
  await expect.element(list).toBeVisible()
  await expect.element(field).toHaveValue('Hi @Eve @')
  menu.insert('everybody')
  await expect.element(field).toHaveValue('Hi @Eve everybody')
  await expect.element(list).not.toBeInTheDocument()
})
