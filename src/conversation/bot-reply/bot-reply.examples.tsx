import type { ReactNode } from 'react'
import { RecordsProvider } from '#src/records/records-binding.tsx'
import { ServerPageContext } from '../text/server-page-context.ts'
import { BotReplyBody, type BotReplyBodyProps } from './bot-reply-body.tsx'
import type { BotReply } from '#modules/message/bot-reply.ts'

const nothing = () => {}
const done = async () => {}
const models = { call: async () => [] }

const reply = (change: Partial<BotReply>): BotReply => ({
  status: 'done',
  parts: [],
  for: 'Ada',
  for_id: 'u3',
  ...change,
})

const show = (change: Partial<BotReply>, props: Partial<BotReplyBodyProps> = {}): ReactNode => (
  <RecordsProvider client={models}>
    <ServerPageContext value={nothing}>
      <BotReplyBody
        reply={reply(change)}
        bot="Release helper"
        onSay={nothing}
        onChange={nothing}
        onDecide={done}
        {...props}
      />
    </ServerPageContext>
  </RecordsProvider>
)

const approval = {
  type: 'approval',
  key: 'a1',
  what: 'restart the upload service',
  command: 'systemctl restart uploads',
  why: 'It still holds the old certificate.',
  status: 'pending',
} as const
const profile = {
  type: 'profile',
  name: 'Tide',
  face: 'wave',
  job: 'Reads the reports of the night and tells what needs somebody.',
  tone: 'Short and calm',
  place: '#general',
  status: 'draft',
} as const

export const examples = {
  'at work': show({
    status: 'streaming',
    parts: [
      { type: 'step', tool: 'team_start', arg: 'Check the certificates.', status: 'done' },
      { type: 'step', tool: 'team_start', arg: 'Read last night’s reports', status: 'running' },
      { type: 'text', text: 'I look at the uploads first.' },
      { type: 'step', tool: 'exec', arg: 'npm test', status: 'error', output: '2 of 214 failed' },
      { type: 'step', tool: 'web.fetch', arg: 'https://harborloom.example/status', status: 'done' },
      { type: 'step', tool: 'read', arg: 'upload.ts', status: 'running' },
      {
        type: 'plan',
        steps: [
          { text: 'Read the report', status: 'done' },
          { text: 'Renew the certificate', status: 'active' },
        ],
      },
      { type: 'text', text: 'The certificate **had expired**, so' },
    ],
  }),
  thinking: show({ status: 'thinking' }),
  approvals: show({
    parts: [
      approval,
      { ...approval, key: 'a2', unasked: true },
      { ...approval, key: 'a3', status: 'approved', by: 'Mara' },
      { ...approval, key: 'a4', status: 'declined' },
    ],
  }),
  'waiting for somebody else': show({ parts: [approval] }, { waiting: 'Ada or Mara' }),
  'a new bot': show({ parts: [profile, { ...profile, status: 'made', link: '/channels/1/2' }] }),
  'an app': show({
    parts: [
      { type: 'preview', title: 'Upload graph', url: 'http://localhost:4000/graph' },
      { type: 'preview', title: 'Upload graph', url: '', gone: true },
      { type: 'open', link: 'app:members', label: 'the members' },
      { type: 'open', link: 'javascript:alert(1)', label: 'a prize' },
    ],
  }),
  failed: show({ status: 'error', error: 'Request timed out' }, { onRetry: nothing }),
  'over the plan': show(
    { status: 'error', error: 'Your plan has no bot AI left.', cap: true },
    { overPlan: { ai: true } },
  ),
  undone: show(
    {
      parts: [{ type: 'text', text: 'I renamed the files.' }],
      routing: { model: 'vercel/acme/swift-2', fallback: true, reason: 'The first model was busy' },
      stopped: { by: 'Mara' },
      undo: 'undoing',
    },
    { onUndo: nothing },
  ),
}
