import type { ReactNode } from 'react'
import { beforeEach, expect, test } from 'vitest'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { SwitchRoot } from '#kit/controls/checkbox/checkbox-parts.tsx'
import { FieldError, FieldLabel, FieldRoot } from '#kit/controls/field/field-parts.tsx'
import { ProgressRoot } from '#kit/controls/progress/progress-parts.tsx'
import { RadioGroup, RadioRoot } from '#kit/controls/radio-group/radio-parts.tsx'
import { MenuContextTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { DialogClose, DialogContent, DialogRoot, DialogTitle } from '#kit/overlays/dialog/dialog-parts.tsx'
import { InputRoot } from '#kit/text-entry/text-roots.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { startAgentLayer } from './agent-layer.ts'
import { componentRecord } from './component-record.ts'
import { listShown } from './list-shown.ts'
import { Menu, Select, Slider, Tabs } from './testing/kit-page.tsx'

beforeEach(startAgentLayer)

const shown = () => listShown().map(componentRecord)
const names = (count: number) => Array.from({ length: count }, (_, index) => `Item ${index}`)

const item = (label: string, value = label) => ({ value, label })

const cases: readonly { readonly name: string; readonly page: ReactNode; readonly record: object }[] = [
  {
    name: 'a button',
    page: <ButtonRoot>Save</ButtonRoot>,
    record: { component: 'button', actions: ['press'], label: 'Save' },
  },
  {
    name: 'a disabled button',
    page: <ButtonRoot disabled>Save</ButtonRoot>,
    record: { component: 'button', actions: [], label: 'Save', disabled: true },
  },
  {
    name: 'a text field',
    page: (
      <label>
        Name <InputRoot placeholder="Ada" />
      </label>
    ),
    record: { component: 'input', actions: ['setValue', 'clear'], label: 'Name', value: '', placeholder: 'Ada' },
  },
  {
    name: 'a select of ten items',
    page: <Select label="Size" items={names(10)} defaultValue="Item 1" />,
    record: {
      component: 'select',
      actions: ['setOpen', 'setValue', 'clear', 'setQuery'],
      label: 'Size',
      open: false,
      value: 'Item 1',
      query: '',
      items: names(10).map(name => item(name)),
    },
  },
  {
    name: 'a slider',
    page: <Slider label="Volume" defaultValue={30} step={5} />,
    record: { component: 'slider', actions: ['setValue'], label: 'Volume', value: 30, min: 0, max: 100, step: 5 },
  },
  {
    name: 'tabs',
    page: <Tabs panels={{ General: '', Billing: '' }} />,
    record: {
      component: 'tabs',
      actions: ['setValue'],
      label: 'Settings',
      value: 'general',
      items: [item('General', 'general'), item('Billing', 'billing')],
    },
  },
  {
    name: 'a choice of one, by the labels around its items',
    page: (
      <RadioGroup aria-label="Plan" defaultValue="a">
        <label>
          <RadioRoot value="a" /> Alpha
        </label>
      </RadioGroup>
    ),
    record: { component: 'radio', actions: ['setValue'], label: 'Plan', value: 'a', items: [item('Alpha', 'a')] },
  },
  {
    name: 'progress, which can only be read',
    page: <ProgressRoot value={3} aria-label="Upload" />,
    record: { component: 'progress', actions: [], label: 'Upload', value: 3, min: 0, max: 100 },
  },
  {
    name: 'a switch that a person must agree to',
    page: (
      <p data-agent-confirm={`Pays${'.'.repeat(300)}`}>
        <SwitchRoot aria-label="Auto renew" />
      </p>
    ),
    record: {
      component: 'switch',
      actions: ['setChecked'],
      label: 'Auto renew',
      checked: false,
      confirm: `Pays${'.'.repeat(196)}`,
    },
  },
  {
    name: 'the menu of a message, with what the message says',
    page: (
      <MenuRoot>
        <MenuContextTrigger data-agent-subject="Ada’s message">
          Tea <i data-agent-secret="">at home</i>
          <div role="toolbar">Reply</div>
        </MenuContextTrigger>
      </MenuRoot>
    ),
    record: { component: 'menu', actions: ['setOpen', 'press'], label: 'Ada’s message', open: false, text: ['Tea'] },
  },
  {
    name: 'a closed menu, with what else its row says',
    page: (
      <ul>
        <li>
          <b>Ada</b> Admin <i data-agent-secret="">ada@example.org</i>{' '}
          <Menu label="Options" items={{ Delete: () => {} }} />
        </li>
      </ul>
    ),
    record: { component: 'menu', actions: ['setOpen', 'press'], label: 'Options', row: 'Ada Admin', open: false },
  },
  {
    name: 'a button whose own text is private',
    page: <ButtonRoot data-agent-secret="">hunter2</ButtonRoot>,
    record: { component: 'button', actions: ['press'] },
  },
  {
    name: 'an open dialog',
    page: (
      <DialogRoot defaultOpen>
        <DialogContent>
          <DialogTitle>Remove it?</DialogTitle>
          {'It is gone then. '.repeat(100)}
          <DialogClose>Cancel</DialogClose>
        </DialogContent>
      </DialogRoot>
    ),
    record: {
      component: 'dialog',
      actions: ['setOpen', 'press'],
      label: 'Remove it?',
      open: true,
      text: ['Remove it?', `${'It is gone then. '.repeat(100).slice(0, 1500)}…`],
      buttons: ['Cancel'],
    },
  },
]
test.each(cases)('$name', async ({ page, record }) => {
  render(page)
  await expect.poll(shown).toEqual([{ ref: expect.any(String), ...record }])
})

test('more than ten items are counted', async () => {
  render(<Select label="Size" items={names(11)} />)
  expect(shown()).toMatchObject([{ more: 11 }])
  expect(shown()[0]).not.toHaveProperty('items')
})

test('a private field tells only whether it is filled, also once its password shows', async () => {
  const Password = ({ type, value }: { readonly type: string; readonly value: string }) => (
    <FieldRoot invalid>
      <FieldLabel>Password</FieldLabel>
      <InputRoot type={type} value={value} />
      <FieldError match>Not {value}</FieldError>
    </FieldRoot>
  )
  const { rerender } = render(<Password type="password" value="" />)
  const field = () => shown().map(({ component, value, errors }) => ({ component, value, errors }))
  await expect.poll(field).toEqual([
    { component: 'field', errors: ['[redacted]'] },
    { component: 'input', value: '' },
  ])
  rerender(<Password type="text" value="hunter2" />)
  await expect.poll(field).toEqual([
    { component: 'field', errors: ['[redacted]'] },
    { component: 'input', value: '[redacted]' },
  ])
  expect(JSON.stringify(shown())).not.toContain('hunter2')
})

test('what lies behind an open dialog, or is hidden from agents, can’t be used', async () => {
  render(
    <>
      <ButtonRoot>Behind</ButtonRoot>
      <p data-agent-hidden="">
        <ButtonRoot>Private</ButtonRoot>
      </p>
      <Tabs
        panels={{
          General: (
            <DialogRoot defaultOpen>
              <DialogContent aria-label="Ask">
                <ButtonRoot>Front</ButtonRoot>
              </DialogContent>
            </DialogRoot>
          ),
        }}
      />
    </>,
  )
  const usable = () => shown().map(({ label, disabled }) => [label, disabled !== true])
  await expect.poll(usable).toEqual([
    ['Behind', false],
    ['Settings', false],
    ['Ask', true],
    ['Front', true],
  ])
})
