import { type ReportRow, ReportsSetting } from './reports-setting.tsx'

export const report: ReportRow = {
  id: 'r1',
  at: new Date(2026, 10, 27, 12).getTime(),
  reason: 'self_harm',
  note: 'Please look at this.',
  reporter: { id: 'ana', name: 'Ana' },
  target: { id: 'sam', name: 'Sam' },
  messageId: 'm1',
  snapshot: { text: '', files: ['offer.png'] },
}

const everything = { can: () => true, onStep: () => {} }

export const examples = {
  'an open one': <ReportsSetting {...everything} rows={[report]} />,
  none: <ReportsSetting {...everything} rows={[]} />,
  'while they are read': <ReportsSetting {...everything} />,
}
