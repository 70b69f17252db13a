import { type ReactNode, Suspense, useState } from 'react'
import { beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { lateScreen } from '#design/states/late-screen.tsx'
import { CommandItem, CommandList, CommandRoot } from '#kit/collections/command/command-parts.tsx'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { SwitchRoot } from '#kit/controls/checkbox/checkbox-parts.tsx'
import { ToggleGroup, ToggleRoot } from '#kit/controls/toggle/toggle-parts.tsx'
import { MenuContent } from '#kit/menus/menu/menu-content.tsx'
import { MenuItem, MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import {
  DialogClose,
  DialogContent,
  DialogRoot,
  DialogTitle,
  DialogTrigger,
} from '#kit/overlays/dialog/dialog-parts.tsx'
import { InputRoot } from '#kit/text-entry/text-roots.tsx'
import { writesTo } from '#src/host/arrival.ts'
import { getDraft, setDraft } from '#src/host/drafts/drafts.ts'
import { useText } from '#src/host/drafts/use-text.ts'
import { render } from '#src/lib/testing/render.tsx'
import { PickPeopleDialog } from '#src/people/picker/pick-people-dialog.tsx'
import { startAgentLayer } from '../components/agent-layer.ts'
import { Readable } from '../components/readable.tsx'
import { Menu, Select, Slider, Tabs } from '../components/testing/kit-page.tsx'
import { type AgentOptions, AgentPage, waitForFrames } from '../finding/agent-page.ts'
import type { ActStep } from './act-input.ts'
import { runAct } from './run-act.ts'

beforeEach(startAgentLayer)

type Act = readonly [ref: string, action: string, ...args: unknown[]]
const stepOf = ([ref, action, ...args]: Act): ActStep => ({ ref, action, ...(args.length > 0 && { args }) })

/** What came of the steps, with every ref written as "c". */
async function act(page: ReactNode, steps: readonly Act[], options: AgentOptions = {}) {
  render(page)
  await waitForFrames()
  const result = await runAct(new AgentPage(options), { steps: steps.map(stepOf) })
  return JSON.parse(JSON.stringify(result).replace(/\bc\d+\b/g, 'c')) as typeof result
}

test('changes fields, opens what they are behind, and tells what is different', async () => {
  const commits: unknown[] = []
  const page = (
    <>
      <Slider label="Volume" defaultValue={10} step={5} onValueCommit={value => commits.push(value)} />
      <Select label="Size" options={['Small', 'Large']} />
      <Tabs panels={{ General: <InputRoot aria-label="Name" />, Billing: <SwitchRoot aria-label="Auto renew" /> }} />
    </>
  )
  const { ok, steps, values } = await act(page, [
    ['Volume', 'setValue', '40 %'],
    ['Size', 'setValue', 'Large'],
    ['Name', 'setValue', 'Ada'],
    ['Billing > Auto renew', 'setChecked', true],
    ['Auto renew', 'expect', true],
    ['General', 'press'],
  ])
  expect(ok).toBe(true)
  const changes = steps.map(({ changes: made = [] }) => made.map(({ label, value }) => `${label}: ${String(value)}`))
  expect(changes).toEqual([
    ['Volume: 40'],
    ['Size: large'],
    ['Name: Ada'],
    ['Settings: billing', 'Auto renew: true'],
    [],
    ['Settings: general'],
  ])
  expect(steps.at(-1)).toMatchObject({ gone: ['c Auto renew'] })
  expect(values).toEqual({
    'c Volume': 40,
    'c Size': 'large',
    'c Settings': 'general',
    'c Name': 'Ada',
    'c Auto renew': true,
  })
  expect(commits).toEqual([40])
})

test('tells what a press has opened also when its code had to come first', async () => {
  const Late = lateScreen(async () => {
    await new Promise(resolve => setTimeout(resolve, 200))
    return () => <InputRoot aria-label="Project name" />
  })
  function Page() {
    const [isOpen, open] = useState(false)
    return (
      <>
        <ButtonRoot onClick={() => open(true)}>New project</ButtonRoot>
        <Suspense>{isOpen && <Late />}</Suspense>
      </>
    )
  }
  const { appeared } = await act(<Page />, [['New project', 'press']])
  expect(appeared).toEqual([expect.objectContaining({ label: 'Project name' })])
})

test('presses what a person would press, through closed menus and dialogs', async () => {
  const log: string[] = []
  const page = (
    <ul>
      <li>
        Ada <Menu label="Options" items={{ Delete: () => log.push('deleted') }} />
      </li>
      <li>
        <DialogRoot>
          <DialogTrigger>Leave…</DialogTrigger>
          <DialogContent>
            <DialogTitle>Really?</DialogTitle>
            <DialogClose
              className={({ error }) => (error ? 'failed' : '')}
              action={() => Promise.reject(new Error('You are offline'))}
            >
              Leave
            </DialogClose>
          </DialogContent>
        </DialogRoot>
      </li>
    </ul>
  )
  const { error, steps, open, appeared } = await act(page, [
    ['Ada', 'press', 'Delete'],
    ['Leave…', 'press'],
    ['dialog', 'press', 'Leave'],
  ])
  expect(log).toEqual(['deleted'])
  expect(steps.map(({ result }) => result)).toEqual([
    'Pressed "Delete", after opening c. c is closed now.',
    'Pressed "Leave…".',
  ])
  expect(error).toEqual({
    step: 2,
    message: 'Pressed "Leave", and its action failed: You are offline. The steps before this one stay done.',
  })
  expect(open).toMatchObject([{ component: 'dialog', text: ['Really?'], buttons: ['Leave'] }])
  expect(appeared).toEqual([])
})

/** A form that tells the person alone why it couldn't be sent. */
function Invitation() {
  const [state, setState] = useState<'idle' | 'busy' | 'failed'>('idle')
  const send = () => {
    setState('busy')
    setTimeout(() => setState('failed'), 200)
  }
  return (
    <form>
      {state === 'failed' && <p role="alert">Nobody has this address.</p>}
      <ButtonRoot onClick={send} aria-busy={state === 'busy'}>
        Invite
      </ButtonRoot>
    </form>
  )
}

test('a press hears why its form couldn’t be sent, each time', async () => {
  const message = 'Pressed "Invite", and its action failed: Nobody has this address.'
  expect(await act(<Invitation />, [['Invite', 'press']])).toMatchObject({ error: { message } })
  const again = await runAct(new AgentPage({}), { steps: [{ ref: 'Invite', action: 'press' }] })
  expect(again).toMatchObject({ error: { message } })
})

/** A field of which the page takes no change. */
const Stubborn = () => <InputRoot aria-label="Name" value="Ada" />

test('somebody who writes keeps their field and the focus, whatever an agent does beside them', async () => {
  const Note = () => (
    <form>
      <InputRoot aria-label="Note" />
      <ButtonRoot>Empty</ButtonRoot>
    </form>
  )
  const Room = () => (
    <>
      <Tabs panels={{ Notes: <Note />, Billing: <SwitchRoot aria-label="Auto renew" /> }} />
      <DialogRoot>
        <DialogTrigger>New list</DialogTrigger>
        <DialogContent>
          <DialogTitle>List</DialogTitle>
          <InputRoot aria-label="Title" />
        </DialogContent>
      </DialogRoot>
    </>
  )
  render(<Room />)
  const note = page.getByRole('textbox', { name: 'Note' })
  const refusals: Record<string, Act> = {
    'is writing in Note': ['Note', 'clear'],
    'who is writing there': ['Empty', 'press'],
    'wasn’t opened, since the person is writing': ['Auto renew', 'setChecked', true],
  }
  await userEvent.type(note, 'Tea')
  for (const [reason, step] of Object.entries(refusals)) {
    const { error } = await runAct(new AgentPage({}), { steps: [stepOf(step)] })
    expect(error?.message ?? step.join()).toContain(reason)
  }
  const steps = [stepOf(['New list', 'press']), stepOf(['Title', 'setValue', 'Shopping'])]
  expect(await runAct(new AgentPage({}), { steps })).toMatchObject({ ok: true })
  await userEvent.keyboard(' at five')
  await expect.element(note).toHaveValue('Tea at five')
  await expect.element(page.getByLabelText('Title')).toHaveValue('Shopping')
  await userEvent.click(page.getByLabelText('Title'))
  await userEvent.keyboard(' list')
  const { error } = await runAct(new AgentPage({}), { steps: [stepOf(['List', 'setOpen', false])] })
  expect(error?.message).toContain('who is writing there')
  await userEvent.tab() // the next test begins with nobody who writes
})

test('a person has what they were writing again once an agent has sent something from that field, and goes on undisturbed', async () => {
  const sent: string[] = []
  function Composer() {
    const { text, write, take } = useText('garden')
    const send = () => {
      sent.push(text)
      take().told()
    }
    return (
      <div {...writesTo('garden')}>
        <InputRoot aria-label="Message" value={text} onValueChange={write} />
        <ButtonRoot onClick={send}>Send</ButtonRoot>
      </div>
    )
  }
  setDraft('garden', 'The budget needs')
  const steps: Act[] = [
    ['Message', 'setValue', 'Tea at five'],
    ['Message', 'setValue', 'Tea at four'],
    ['Send', 'press'],
  ]
  await act(<Composer />, steps)
  expect([sent, getDraft('garden')]).toEqual([['Tea at four'], 'The budget needs'])

  await userEvent.type(page.getByLabelText('Message'), ' a')
  const { error } = await act(null, steps)
  expect(error?.message).toMatch(/^The person is writing in Message \(c\) right now\./)
  expect([sent.length, getDraft('garden')]).toEqual([1, 'The budget needs a'])
})

test('an agent changes only that part of a document which it names', async () => {
  let text = ''
  const { ok } = await act(
    <Readable data-agent-subject="Tides" onWrite={change => void (text = change(text))}>
      Tides
    </Readable>,
    [['Tides', 'setValue', '# Tides\n\nLow at noon']],
  )
  expect(ok).toBe(true)
  const write = async (...args: readonly string[]) =>
    (await act(null, [['Tides', 'setValue', ...args]])).error?.message ?? ''
  expect(await write('Low')).toContain(text)
  expect(await write('High', 'Noon')).toContain('there 0 times')
  expect(await write('$&High', 'Low')).toBe('')
  expect(text).toBe('# Tides\n\n$&High at noon')
})

type Refusal = {
  readonly why: string
  readonly page: ReactNode
  readonly steps: readonly [Act, ...Act[]]
  readonly options?: AgentOptions
  readonly message: string
}
const refusals: readonly Refusal[] = [
  {
    why: 'names nothing',
    page: <InputRoot aria-label="Name" />,
    steps: [
      ['Nome', 'setValue', 'x'],
      ['Name', 'clear'],
    ],
    message:
      'No component "Nome" on the page. Its labels: Name. Send it again with the step after it, 2 steps in one call.',
  },
  {
    why: 'asks for what the component can’t do',
    page: <InputRoot aria-label="Name" />,
    steps: [['Name', 'setChecked', true]],
    message: 'input c takes no setChecked now. It takes: setValue, clear.',
  },
  {
    why: 'gives something else than text',
    page: <InputRoot aria-label="Name" maxLength={3} />,
    steps: [['Name', 'setValue', 'Augusta']],
    message: 'setValue on Name (c) takes at most 3 characters, not 7.',
  },
  {
    why: 'gives a date that the field can’t read',
    page: <InputRoot type="date" aria-label="Due date" defaultValue="2027-01-04" />,
    steps: [['Due date', 'setValue', 'next Friday']],
    message: 'setValue on Due date (c) takes text like "2027-01-08", not "next Friday".',
  },
  {
    why: 'gives an item that isn’t there',
    page: <Select label="Size" options={['Small', 'Large']} />,
    steps: [['Size', 'setValue', 'Huge']],
    message: 'No item "Huge" in Size (c). Its items: Small, Large.',
  },
  {
    why: 'runs a command that isn’t there',
    page: (
      <CommandRoot aria-label="Forward to">
        <CommandList>
          <CommandItem value="c1">design Tidepool</CommandItem>
        </CommandList>
      </CommandRoot>
    ),
    steps: [['Forward to', 'run', 'design']],
    message: 'No item "design" in Forward to (c). Its items: design Tidepool.',
  },
  {
    why: 'only highlights who is to be picked',
    page: (
      <PickPeopleDialog
        title="Add"
        description=""
        people={[{ id: 'ana', member: { name: 'Ana' } }]}
        max={2}
        action={() => 'Add them'}
        onPick={() => {}}
        onClose={() => {}}
      />
    ),
    steps: [['command', 'setValue', 'Ana']],
    message: 'setValue only highlights in Add (c). Pick each with run, like "action": "run", "args": ["ana"].',
  },
  {
    why: 'gives an item that is disabled',
    page: (
      <ToggleGroup aria-label="Marks">
        <ToggleRoot value="i" disabled>
          Italic
        </ToggleRoot>
      </ToggleGroup>
    ),
    steps: [['Marks', 'setValue', 'Italic']],
    message: '"Italic" in Marks (c) is disabled now.',
  },
  {
    why: 'gives a number between two steps',
    page: <Slider label="Volume" defaultValue={10} step={5} />,
    steps: [['Volume', 'setValue', 42]],
    message: 'setValue on Volume (c) took 40, not 42: it moves in steps of 5. It is 40 now.',
  },
  {
    why: 'is refused by the page',
    page: <Stubborn />,
    steps: [['Name', 'setValue', 'Bob']],
    message: `setValue on Name (c) didn't take: it is still "Ada".`,
  },
  {
    why: 'expects another value',
    page: <InputRoot aria-label="Name" defaultValue="Ada" />,
    steps: [['Name', 'expect', 'Bob']],
    message: 'Name (c) is "Ada", not "Bob".',
  },
  {
    why: 'is about what lies behind a dialog',
    page: (
      <>
        <InputRoot aria-label="Name" />
        <DialogRoot defaultOpen>
          <DialogContent aria-label="Ask" />
        </DialogRoot>
      </>
    ),
    steps: [['Name', 'setValue', 'Ada']],
    message: 'Name (c) is behind Ask (c), which is open. Finish that or close it first.',
  },
  {
    why: 'needs a person, but nobody can be asked',
    page: <DangerousMenu />,
    steps: [['Options', 'press', 'Delete']],
    message: 'Needs a person: "Deletes everything". Ask them to press "Delete" themselves.',
  },
  {
    why: 'is refused by the person',
    page: <DangerousMenu />,
    steps: [['Options', 'press', 'Delete']],
    options: { allow: ({ confirm }) => !confirm },
    message: 'The person said no to "Deletes everything".',
  },
  {
    why: 'is refused by the application',
    page: <InputRoot aria-label="Name" />,
    steps: [['Name', 'setValue', 'Ada']],
    options: { allow: () => false },
    message: 'The app refused setValue on c.',
  },
  {
    why: 'gets no answer',
    page: <InputRoot aria-label="Name" />,
    steps: [
      ['Name', 'setValue', 'Ada'],
      ['Name', 'clear'],
    ],
    options: { allow: () => new Promise(() => {}), timeout: 20 },
    message:
      `No answer to setValue on c in 20 ms, so it didn't run. The page asks before an agent's step and nobody answered: ` +
      `tell the person what you could and couldn't do before trying again.`,
  },
]
test.each(refusals)('a step fails when it $why', async ({ page, steps, options, message }) => {
  const result = await act(page, steps, options)
  expect(result.error).toEqual({ step: 0, message })
  expect(result.steps).toEqual([])
})

function DangerousMenu() {
  return (
    <MenuRoot>
      <MenuTrigger>Options</MenuTrigger>
      <MenuContent>
        <MenuItem data-agent-confirm="Deletes everything" onSelect={() => expect.unreachable()}>
          Delete
        </MenuItem>
      </MenuContent>
    </MenuRoot>
  )
}
