import { type ReactNode, useState } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { callContract } from '#frontend/live/contract-call.ts'
import type { ModuleClient } from '#frontend/live/module-client.ts'
import { message } from '#modules/message/contract.ts'
import { messageRecords } from '#modules/message/records.ts'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { DialogContent, DialogRoot, DialogTitle } from '#kit/overlays/dialog/dialog-parts.tsx'
import { InputRoot } from '#kit/text-entry/text-roots.tsx'
import { getDraft, setDraft } from '#src/host/drafts/drafts.ts'
import { useText } from '#src/host/drafts/use-text.ts'
import { createRecords } from '#src/records/create-records.ts'
import { joinScreenCall } from '#src/lib/asked-first.ts'
import { endSession } from '#src/lib/session-scope.ts'
import { render } from '#src/lib/testing/render.tsx'
import { botCursorFeed } from '#src/places/presence/cursor-feed.ts'
import type { ActResult } from '../act/run-act.ts'
import type { AgentRecord } from '../components/component-record.ts'
import { Section, Select, Slider } from '../components/testing/kit-page.tsx'
import { waitForFrames } from '../finding/agent-page.ts'
import { createAgent } from '../tools/create-agent.ts'
import type { ScreenCall } from './running-call.ts'
import { runScreenCall } from './run-screen-call.ts'
import { screenAsks, screenSuggestions, screenUndoNotice } from './screen-stores.ts'

const moves: string[] = []
let stopListening = () => {}
beforeEach(() => {
  moves.length = 0
  stopListening = botCursorFeed.subscribe(({ id }) => moves.push(id))
})
afterEach(() => {
  stopListening()
  screenUndoNotice.get()[0]?.dismiss()
})

async function show(element: ReactNode) {
  const shown = render(element)
  await waitForFrames()
  return shown
}

type Answer<Result> = { result: Result; error?: string; changes: readonly { label: string; value: unknown }[] }

async function call<Result>(
  kind: ScreenCall['call'],
  input: object,
  bot = 'Scout',
  signal = new AbortController().signal,
) {
  const answer = await runScreenCall({ id: `${kind} ${bot}`, bot, call: kind, input: JSON.stringify(input) }, signal)
  return JSON.parse(answer) as Answer<Result>
}
const act = (steps: readonly (readonly [string, string, ...unknown[]])[], bot?: string, signal?: AbortSignal) =>
  call<ActResult>('act', { steps: steps.map(([ref, action, ...args]) => ({ ref, action, args })) }, bot, signal)

const namesOf = (records: readonly AgentRecord[]) => records.map(({ component, label }) => `${component} ${label}`)

test('reads what a person sees, open dialogs and their fields first', async () => {
  await show(
    <>
      <InputRoot aria-label="Name" defaultValue="Nora" />
      <div style={{ opacity: 0 }}>
        <InputRoot aria-label="Unseen" />
      </div>
      <Select label="Size" options={['Small']} />
    </>,
  )
  expect(namesOf((await call<AgentRecord[]>('read', {})).result)).toEqual(['input Name', 'select Size'])
  await show(
    <DialogRoot open>
      <DialogContent>
        <DialogTitle>Rename</DialogTitle>
        <InputRoot aria-label="New name" defaultValue="Mara" />
      </DialogContent>
    </DialogRoot>,
  )
  const [dialog, ...others] = (await call<AgentRecord[]>('read', {})).result
  expect(dialog).toMatchObject({ label: 'Rename', fields: [{ label: 'New name', value: 'Mara' }] })
  expect(namesOf(others)).toEqual(['input New name'])
  expect(namesOf((await call<AgentRecord[]>('read', { kind: 'input' })).result)).toEqual(['input New name'])
})

test('makes changes that the person watches and can take back', async () => {
  const commits: unknown[] = []
  await show(
    <>
      <Select
        label="Size"
        items={[
          { value: 's', label: 'Small' },
          { value: 'l', label: 'Large' },
        ]}
        options={['S', 'L']}
      />
      <Slider label="Volume" defaultValue={10} onValueCommit={value => commits.push(value)} />
      <InputRoot aria-label="Code" maxLength={3} />
    </>,
  )
  const first = await act([['Size', 'setValue', 'Large']])
  expect(first.result).toMatchObject({ ok: true, steps: [{ step: 0, changes: [{ key: 'value', value: 'l' }] }] })
  expect(first.result.open).toBeUndefined()
  expect(moves.length).toBeGreaterThan(7)
  expect(screenUndoNotice.get()[0]).toMatchObject({ count: 1, summary: 'Scout set Size to l' })

  await act(
    [
      ['Volume', 'setValue', 40],
      ['Code', 'setValue', '12345'],
    ],
    'Pilot $&',
  )
  expect(commits).toEqual([40])
  await expect.element(page.getByLabelText('Code')).toHaveValue('123')
  const [notice] = screenUndoNotice.get()
  expect(notice).toMatchObject({ bot: 'Scout and Pilot $&', count: 3 })
  expect(notice?.details).toHaveLength(3)
  expect(document.querySelectorAll('[data-bot-changed]')).toHaveLength(3)

  await userEvent.fill(page.getByLabelText('Code'), 'mine')
  expect(document.querySelectorAll('[data-bot-changed]')).toHaveLength(2)
  await notice?.undo()
  expect(screenUndoNotice.get()).toEqual([])
  const { result, changes } = await call<AgentRecord[]>('read', {})
  expect(result.map(({ value }) => value ?? null)).toEqual([null, 10, 'min'])
  expect(changes.at(-1)).toMatchObject({ label: 'Code', value: 'min' })
})

test('looks behind closed sections without the cursor, and has nothing to undo once all is as before', async () => {
  await show(
    <>
      <Section label="More">
        <InputRoot aria-label="Hidden" />
      </Section>
      <InputRoot aria-label="Name" />
    </>,
  )
  const { result } = await act([['Nothing', 'setValue', 'x']])
  expect(result.error?.message).toContain('More: Hidden')
  expect(moves).toEqual([])
  await act([['Name', 'setValue', 'x']])
  expect(screenUndoNotice.get()).toHaveLength(1)
  await act([['Name', 'setValue', '']])
  expect(screenUndoNotice.get()).toEqual([])
})

test('asks the person before what only they may allow', async () => {
  const pressed = vi.fn()
  await show(
    <ButtonRoot data-agent-confirm="Deletes the channel." onClick={pressed}>
      Delete
    </ButtonRoot>,
  )
  const refused = act([['Delete', 'press']])
  await expect.poll(() => screenAsks.get()).toMatchObject([{ bot: 'Scout', sentence: 'Deletes the channel.' }])
  screenAsks.get()[0]?.answer(false)
  expect((await refused).result.error?.message).toContain('The person said no')

  const stop = new AbortController()
  const ends = [[() => stop.abort(), stop.signal], [endSession]] as const
  for (const [end, signal] of ends) {
    const stopped = act([['Delete', 'press']], 'Scout', signal)
    await expect.poll(() => screenAsks.get()).toHaveLength(1)
    end()
    expect((await stopped).result.ok).toBe(false)
    await expect.poll(() => screenAsks.get()).toEqual([])
  }

  const agreed = act([['Delete', 'press']])
  await expect.poll(() => screenAsks.get()).toHaveLength(1)
  screenAsks.get()[0]?.answer(true)
  expect((await agreed).result.ok).toBe(true)
  expect(pressed).toHaveBeenCalledOnce()
})

test('after a no the person’s own words are back where a bot has written over them', async () => {
  const Composer = () => {
    const { text, write } = useText('garden')
    return <InputRoot aria-label="Message" value={text} onValueChange={write} />
  }
  setDraft('garden', 'The budget needs')
  await show(
    <>
      <Composer />
      <ButtonRoot data-agent-confirm="Sends this message as you">Send</ButtonRoot>
    </>,
  )
  const refused = act([
    ['Message', 'setValue', 'Tea at five'],
    ['Send', 'press'],
  ])
  await expect.poll(() => screenAsks.get()).toHaveLength(1)
  expect(getDraft('garden')).toBe('Tea at five')
  screenAsks.get()[0]?.answer(false)
  await refused
  expect(getDraft('garden')).toBe('The budget needs')
})

const input = { id: 'm1', emoji: '👍' }
test.each([
  ['at once', (client: ModuleClient) => createRecords(messageRecords, { client }).commands.react(input).settled],
  ['later', (client: ModuleClient) => waitForFrames().then(() => callContract(client, message, 'react', input))],
])('asks about what a press sends %s, though the control says nothing of it', async (_, react) => {
  const client = { call: vi.fn(async () => null) }
  const press = () => void react(client).catch(() => {}) // nothing here is shown to anybody
  await show(<ButtonRoot onClick={press}>React</ButtonRoot>)
  const withoutPerson = await createAgent().act({ steps: [{ ref: 'React', action: 'press' }] })
  expect(withoutPerson.error?.message).toContain('Needs a person: "Reacts to this message as you"')
  for (const isAllowed of [false, true]) {
    const acting = act([['React', 'press']])
    await expect.poll(() => screenAsks.get()).toMatchObject([{ sentence: 'Reacts to this message as you' }])
    expect(client.call).not.toHaveBeenCalled()
    screenAsks.get()[0]?.answer(isAllowed)
    expect((await acting).result.ok).toBe(isAllowed)
  }
  expect(client.call).toHaveBeenCalledOnce()
  await page.getByRole('button').click()
  await expect.poll(() => client.call.mock.calls).toHaveLength(2)
})

test('a call ends after the work that its step has begun, and fails with it', async () => {
  const Saving = () => {
    const [isSaved, setIsSaved] = useState(false)
    const save = async () => {
      await new Promise(resolve => setTimeout(resolve, 200))
      setIsSaved(true)
      throw new Error('The disk is full.')
    }
    const press = () => void joinScreenCall(true, save).catch(() => {})
    return <ButtonRoot onClick={press}>{isSaved ? 'Saved' : 'Save'}</ButtonRoot>
  }
  await show(<Saving />)
  const [saving, reading] = [act([['Save', 'press']]), call<AgentRecord[]>('read', {})]
  expect((await saving).result).toMatchObject({ ok: false, error: { message: 'press failed: The disk is full.' } })
  expect(namesOf((await reading).result)).toEqual(['button Saved'])
})

test('the first call tells what the person changed before it', async () => {
  endSession()
  await show(<InputRoot aria-label="Name" />)
  await page.getByLabelText('Name').fill('Docs')
  expect((await call('read', {})).changes).toMatchObject([{ label: 'Name', value: 'Docs' }])
})

test('puts values on the screen for the person to keep or revert', async () => {
  await show(<InputRoot aria-label="Name" defaultValue="Documents" />)
  const name = page.getByLabelText('Name')
  const suggest = () =>
    call('suggest', {
      note: 'a shorter name',
      changes: [
        { ref: 'Name', value: 'Docs' },
        { ref: 'Gone', value: 1 },
      ],
    })
  expect((await suggest()).result).toMatchObject({ applied: [{ key: 'value', value: 'Docs' }], skipped: 1 })
  await expect.element(name).toHaveAttribute('data-bot-changed', 'Scout')
  screenSuggestions.get()[0]?.revert()
  await expect.element(name).toHaveValue('Documents')
  await suggest()
  screenSuggestions.get()[0]?.keep()
  await expect.element(name).toHaveValue('Docs')
  await expect.element(name).not.toHaveAttribute('data-bot-changed')
  expect(screenSuggestions.get()).toEqual([])
})

test('an answer says what is wrong with a call', async () => {
  await show(<InputRoot aria-label="Name" />)
  expect((await act([])).result).toMatchObject({ ok: false, error: { message: expect.stringContaining('act takes') } })
  expect(await call('read', { from: 2 })).toMatchObject({ result: { error: expect.any(String) } })
  expect(await call('read', {}, 'Scout', AbortSignal.abort(new Error('Stopped.')))).toMatchObject({ error: 'Stopped.' })
})
