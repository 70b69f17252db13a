import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { isForeign } from './app-preview-card.tsx'
import { ApprovalCard } from './approval-card.tsx'
import { BotReplyBody } from './bot-reply-body.tsx'
import * as replyExamples from './bot-reply.examples.tsx'
import type { BotReply } from '#modules/message/bot-reply.ts'
import { ThreadOpenerContext } from './thread-opener-context.ts'

test('everybody can use it in each of its states', () => checkExamples(replyExamples))

const reply: BotReply = { status: 'done', parts: [], for: 'Ada', for_id: 'u3' }

test('an approval is decided once, and again after a failure', async () => {
  const { promise, reject } = Promise.withResolvers<void>()
  const decide = vi.fn(() => promise.catch(() => {}))
  render(<ApprovalCard bot="Tide" what="restart" status="pending" onDecide={decide} />)
  const approve = page.getByRole('button', { name: 'Approve: restart' })
  await userEvent.click(approve)
  await expect.element(approve).toBeDisabled()
  reject(new Error('You can’t'))
  await expect.element(approve).toBeEnabled()
  await userEvent.click(page.getByRole('button', { name: 'Deny: restart' }))
  expect(decide.mock.calls).toEqual([[true], [false]])
})

test.each([
  [{ status: 'approved', by: 'Mara' }, 'Mara approved'],
  [{ status: 'withdrawn' }, 'Denied'],
  [{ status: 'approved', title: 'offers its screen', yes: 'Watch' }, 'Watch was chosen'],
  [{ status: 'no', title: 'offers its screen', no: 'Later', by: 'Mara' }, 'Mara chose Later'],
])('the outcome %j reads “%s”', (outcome, text) => {
  const { host } = render(<ApprovalCard bot="Tide" what="restart" {...outcome} />)
  expect(host.textContent).toMatch(new RegExp(`^${text}`))
})

test('only the newest profile of a bot can be taken', async () => {
  const say = vi.fn()
  const profile = { type: 'profile', name: 'Tide', face: '', job: 'Reads', tone: 'Calm', status: 'draft' } as const
  render(<BotReplyBody reply={{ ...reply, parts: [profile, { ...profile }] }} bot="Helper" onSay={say} />)
  const buttons = page.getByRole('button', { name: 'Make it' })
  await expect.element(buttons.first()).toBeDisabled()
  await userEvent.click(buttons.last())
  expect(say).toHaveBeenCalledWith('Yes, make it')
})

test('a started thread opens where it can be found', async () => {
  const open = vi.fn()
  const step = { type: 'step', tool: 'thread.start', arg: 'Check the uploads.\nAll of them', status: 'done' } as const
  render(
    <ThreadOpenerContext value={title => (title === 'Check the uploads.' ? open : undefined)}>
      <BotReplyBody reply={{ ...reply, parts: [step] }} bot="Helper" />
    </ThreadOpenerContext>,
  )
  await userEvent.click(page.getByRole('button', { name: 'Open thread Check the uploads from the chat' }))
  expect(open).toHaveBeenCalledOnce()
})

test('what is pressed on a surface is said to the bot', async () => {
  const say = vi.fn()
  const components = [{ id: 'root', component: 'Button', label: 'Go on', action: { event: { name: 'go' } } }]
  const messages = [{ version: '1.0', createSurface: { surfaceId: 's', components } }]
  render(<BotReplyBody reply={{ ...reply, parts: [{ type: 'ui', messages }] }} bot="Tide" onSay={say} />)
  await userEvent.click(page.getByRole('button', { name: 'Go on' }))
  expect(say).toHaveBeenCalledWith('@Tide Go on')
})

test('an app is shown here only from an origin that isn’t ours', () => {
  const urls = ['https://app.example/x', 'http://app.example', `${location.origin}/x`, 'javascript:0', '']
  expect(urls.map(isForeign)).toEqual([true, false, false, false, false])
})
