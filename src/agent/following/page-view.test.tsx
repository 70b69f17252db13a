import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { watchChanges } from '#kit/core/state/watch-changes.ts'
import { SwitchRoot } from '#kit/controls/checkbox/checkbox-parts.tsx'
import { DialogBackdrop, DialogContent, DialogRoot, DialogTrigger } from '#kit/overlays/dialog/dialog-parts.tsx'
import { InputRoot } from '#kit/text-entry/text-roots.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { Menu, Section, Select, Tabs } from '../components/testing/kit-page.tsx'
import { cleanFollowValue } from './clean-follow-value.ts'
import type { FollowUiEntry } from './follow-messages.ts'
import { applyChange, applyUi, captureUi, followAgent, watchUi } from './page-view.ts'
import { applyFollowScroll, captureFollowScrolls } from './scroll-areas.ts'

const { signal } = new AbortController()

const Search = ({ label }: { readonly label: string }) => <InputRoot type="search" aria-label={label} />

type PageProps = { readonly onSave?: (checked: boolean) => void }

const Page = ({ onSave }: PageProps) => (
  <>
    <Tabs panels={{ Board: <Search label="Filter" />, List: <InputRoot aria-label="Find" /> }} />
    <Section label="Archive">Old cards</Section>
    <DialogRoot>
      <DialogTrigger>New card</DialogTrigger>
      <DialogContent aria-label="Describe the card">
        <Search label="Person" />
        <InputRoot aria-label="Title" />
      </DialogContent>
    </DialogRoot>
    <div data-follow-ignore="">
      <SwitchRoot aria-label="Ban people" onCheckedChange={onSave} />
    </div>
    <SwitchRoot aria-label="Erase all" data-agent-confirm="Erases all" onCheckedChange={onSave} />
  </>
)

const set = (ref: string, action: string, value: unknown) => ({ ref, action, args: [value] })

test('a page takes over what another one shows, into a dialog that has to open first', async () => {
  const leader = render(<Page />)
  await followAgent.act({ steps: [set('Settings', 'setValue', 'list'), set('Find', 'setValue', 'tea')] })
  // Known closed by the name of its button, and open by what it shows.
  captureUi()
  await followAgent.act({ steps: [set('New card', 'setOpen', true), set('Person', 'setValue', 'Mara')] })
  await userEvent.fill(page.getByLabelText('Title'), 'Kettle')
  const view = captureUi()
  expect(JSON.stringify(view), 'what somebody writes is theirs').not.toContain('Kettle')
  leader.unmount()

  const { host } = render(<Page />)
  await followAgent.act({ steps: [set('Archive', 'setOpen', true)] })
  expect(await applyUi(view, signal)).toEqual([expect.objectContaining({ label: 'Erase all' })])
  const fieldOf = (name: string) => document.querySelector<HTMLInputElement>(`input[aria-label="${name}"]`)
  expect(fieldOf('Person')?.value).toBe('Mara')
  expect(fieldOf('Find')?.value).toBe('tea')
  expect(host.querySelector('[aria-expanded="true"]')?.textContent).not.toBe('Archive')
})

test('dialogs that the layout opens stay open, whatever the entries say', async () => {
  const isOpen = (label: string) => followAgent.snapshot().some(record => record.label === label && record.open)
  render(
    <>
      <DialogRoot defaultOpen modal={false}>
        <DialogBackdrop />
        <DialogContent aria-label="Card" data-follow-ignore="" />
      </DialogRoot>
      <DialogRoot defaultOpen modal={false}>
        <DialogContent aria-label="New channel" />
      </DialogRoot>
    </>,
  )
  const closed: FollowUiEntry = { component: 'dialog', label: 'New channel', key: 'open', value: false }
  await applyUi([closed], signal, true)
  expect([isOpen('Card'), isOpen('New channel')]).toEqual([true, true])
  await applyUi([], signal)
  expect([isOpen('Card'), isOpen('New channel')]).toEqual([true, false])
})

test('nothing that is saved changes for a leader, whatever they say', async () => {
  const onSave = vi.fn()
  render(<Page onSave={onSave} />)
  const flip = (label: string): FollowUiEntry => ({ component: 'switch', label, key: 'checked', value: true })
  expect(await applyChange(flip('Ban people'), signal)).toBe(false)
  expect(await applyChange(flip('Erase all'), signal)).toBe(false)
  const ban = followAgent.snapshot().find(({ label }) => label === 'Ban people')?.ref ?? ''
  expect(await followAgent.act({ steps: [set(ban, 'setChecked', true)] })).toMatchObject({ ok: false })
  expect(onSave).not.toHaveBeenCalled()
  expect(captureUi().some(({ label }) => label === 'Ban people')).toBe(false)
})

test('what stands at the end of a long page is taken over too', async () => {
  render(Array.from({ length: 101 }, (_, index) => <Search key={index} label={`Field ${index}`} />))
  const last: FollowUiEntry = { component: 'input', label: 'Field 100', key: 'value', value: 'tea' }
  expect(await applyChange(last, signal)).toBe(true)
})

test('of two components with one name the row tells which is meant', async () => {
  render(
    <ul>
      {['Mara', 'Ben'].map(name => (
        <li key={name}>
          {name} <Menu label="More" items={{ Rename: () => {} }} />
        </li>
      ))}
    </ul>,
  )
  const open: FollowUiEntry = { component: 'menu', label: 'More', key: 'open', value: true }
  expect(await applyChange(open, signal)).toBe(false)
  const rows = followAgent.snapshot().flatMap(({ component, row }) => (component === 'menu' ? [row] : []))
  expect(await applyChange({ ...open, row: rows[1] }, signal)).toBe(true)
  expect(followAgent.snapshot().find(({ row }) => row === rows[1])).toMatchObject({ open: true })
})

test('of two messages with the same menu the one that the leader opened has it open', async () => {
  render(
    ['1', '2'].map(id => (
      <div key={id} id={`message-${id}`}>
        <Menu label="More" items={{ Reply: () => {} }} />
      </div>
    )),
  )
  const [, ref = ''] = followAgent.snapshot().map(menu => menu.ref)
  const isOpen = () => followAgent.snapshot().find(menu => menu.ref === ref)?.open
  await followAgent.act({ steps: [set(ref, 'setOpen', true)] })
  const view = captureUi()
  await followAgent.act({ steps: [set(ref, 'setOpen', false)] })
  expect(isOpen()).toBe(false)
  expect(await applyUi(view, signal)).toEqual([])
  expect(isOpen()).toBe(true)
})

test('changes are described as they happen, and none that stay here', async () => {
  render(
    <>
      <Select label="Order" options={['Newest', 'Oldest']} />
      <Page />
    </>,
  )
  const told: FollowUiEntry[] = []
  const stops = [
    watchUi(
      change => told.push(change),
      () => true,
    ),
    watchChanges(() => {}),
  ]
  await followAgent.act({ steps: [set('Order', 'setValue', 'oldest'), set('Filter', 'setValue', 'a')] })
  await followAgent.act({ steps: [set('Filter', 'setValue', '')] })
  stops.forEach(stop => stop())
  expect(told.filter(({ key }) => key === 'value')).toEqual([
    { component: 'select', label: 'Order', key: 'value', value: 'oldest' },
    expect.objectContaining({ label: 'Filter', value: 'a' }),
    expect.objectContaining({ label: 'Filter', value: '' }),
  ])
})

test('a value travels whole or not at all', () => {
  const deep = { a: { b: { c: { d: { e: 1 } } } } }
  const cases = [
    ['x'.repeat(3000), 'x'.repeat(2000)],
    ['[redacted]', undefined],
    [NaN, undefined],
    [['a', '[redacted]'], undefined],
    [{ a: 1, b: () => 1 }, { a: 1 }],
    [deep, { a: { b: { c: { d: {} } } } }],
  ]
  for (const [value, cleaned] of cases) expect(cleanFollowValue(value)).toEqual(cleaned)
})

test('areas are scrolled to the same message, or as far', () => {
  const { host, rerender } = render(<Log messages={20} />)
  const log = () => host.querySelector('[role="log"]') as HTMLElement
  log().scrollTop = 505
  const [state] = captureFollowScrolls()
  expect(state).toEqual({ target: 'log:Messages', ratioY: 0.842, anchor: 'id:message-10' })
  rerender(<Log messages={12} />)
  log().scrollTop = 0
  expect(state && applyFollowScroll(state)).toBe(true)
  expect(log().scrollTop).toBe(200)
  rerender(<Log messages={9} />)
  expect(state && applyFollowScroll(state)).toBe(true)
  expect(log().scrollTop).toBe(42)
  expect(applyFollowScroll({ target: 'log:Elsewhere', ratioY: 1 })).toBe(false)
})

const Log = ({ messages }: { readonly messages: number }) => (
  <div role="log" aria-label="Messages" style={{ height: 400, overflow: 'auto' }}>
    {Array.from({ length: messages }, (_, index) => (
      <div key={index} id={`message-${index}`} style={{ height: 50 }} />
    ))}
  </div>
)
