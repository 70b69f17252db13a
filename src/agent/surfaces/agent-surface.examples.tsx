import { AgentSurface } from './agent-surface.tsx'
import type { SurfaceComponent } from './surface-messages.ts'

type Parts = Readonly<Record<string, Omit<SurfaceComponent, 'id'>>>

const surface = (parts: Parts, dataModel: object = {}) => {
  const components = Object.entries(parts).map(([id, part]) => ({ id, ...part }))
  const children = Object.keys(parts).filter(id => !id.startsWith('_'))
  const root = { id: 'root', component: 'Stack', gap: 'loose', children }
  return (
    <div style={{ width: 560 }}>
      <AgentSurface
        messages={[{ version: '1.0', createSurface: { surfaceId: 's', components: [root, ...components], dataModel } }]}
        onAction={() => {}}
      />
    </div>
  )
}

const event = { event: { name: 'go' } }

export const examples = {
  'a card with its source': surface({
    card: {
      component: 'Card',
      title: 'Let people leave a project',
      description: 'Opened by Mara two hours ago',
      icon: 'pullRequest',
      tone: 'success',
      reference: '#412',
      badge: { label: 'Open', variant: 'success' },
      source: { from: 'GitHub', time: '2 min ago', dateTime: '2026-05-03T10:00:00Z' },
      actions: ['_close', '_merge'],
      children: ['_text', '_checks'],
    },
    _text: { component: 'Text', text: 'Adds a button to the member list, and a notice for those who stay.' },
    _checks: {
      component: 'GoalCheck',
      label: 'Checks',
      items: [
        { goal: 'Leaving takes one press', evidence: 'A test presses it', result: 'passed' },
        { goal: 'The owner can’t leave', result: 'failed', evidence: 'The button is still there' },
        { goal: 'Nobody is told twice', result: 'unchecked' },
        { goal: 'It works offline', result: 'running' },
      ],
    },
    _close: { component: 'Button', label: 'Close', variant: 'ghost', action: event },
    _merge: { component: 'Button', label: 'Merge', variant: 'primary', action: event },
    claim: {
      component: 'Card',
      title: 'Harborlight',
      avatar: { name: 'Harborlight', kind: 'bot', working: true },
      source: { from: 'Nora Lindqvist', kind: 'claim' },
      children: ['_row'],
    },
    _row: { component: 'Row', justify: 'between', children: ['_badge', '_caption'] },
    _badge: { component: 'Badge', label: 'Live', variant: 'success' },
    _caption: { component: 'Text', variant: 'caption', muted: true, text: 'Since this morning' },
  }),
  fields: surface(
    {
      heading: { component: 'Heading', text: 'Invite somebody' },
      name: { component: 'Input', label: 'Name', value: { '@path': '/name' }, placeholder: 'Nora Lindqvist' },
      note: { component: 'Input', label: 'Note', multiline: true },
      key: { component: 'Input', label: 'Key', secret: true, value: { '@path': '/key' } },
      role: {
        component: 'Select',
        label: 'Role',
        value: { '@path': '/role' },
        options: [
          { value: 'member', label: 'Member' },
          { value: 'admin', label: 'Admin' },
        ],
      },
      days: { component: 'NumberInput', label: 'Days', value: { '@path': '/days' }, min: 1, max: 30, step: 1 },
      wrong: { component: 'NumberInput', label: 'Hours', value: 30, max: 24, description: 'Of one day.' },
      welcome: { component: 'Checkbox', label: 'Say hello to them', checked: { '@path': '/welcome' } },
      send: { component: 'Button', label: 'Send invite', variant: 'primary', action: event },
      broken: { component: 'Select', label: 'Team', options: [] },
    },
    { name: 'Nora', role: 'member', days: 7, welcome: true },
  ),
  'a choice, open and made': surface({
    open: choice(),
    rule: { component: 'Separator' },
    made: choice('queue'),
  }),
  'states and steps': surface({
    services: {
      component: 'StatusList',
      label: 'Production services',
      items: [
        { name: 'Website', status: 'operational', detail: '99.98%' },
        { name: 'mail-worker', code: true, status: 'degraded', detail: 'Slow since 9:40' },
        { name: 'Payments', status: 'down' },
        { name: 'Search', status: 'checking' },
        { name: 'Calendar', status: 'unknown', statusLabel: 'Needs sign-in' },
      ],
    },
    rule: { component: 'Separator' },
    plan: {
      component: 'Plan',
      label: 'Plan for invoice emails',
      items: [
        { title: 'Read the old templates', detail: 'Harborlight', state: 'done' },
        { title: 'Write the new ones', detail: 'Harborlight', state: 'working', stateLabel: 'Writing the second' },
        { title: 'Choose a sender', detail: 'Mara', state: 'waiting' },
        { title: 'Send a test', state: 'queued' },
      ],
    },
    tickets: {
      component: 'TicketList',
      label: 'Blocking the launch',
      items: [
        { key: 'LS-41', title: 'Let people leave a project', status: 'in-progress', detail: 'Mara' },
        { key: 'LS-42', title: 'Say who has left', status: 'blocked' },
      ],
    },
    events: {
      component: 'Timeline',
      label: 'Deploys today',
      items: [
        { title: 'Deploy 218 is live', time: '9:12', dateTime: '2026-05-03T09:12:00Z', tone: 'success' },
        { title: 'Deploy 217 was taken back', time: '8:40', description: 'Payments failed.', tone: 'destructive' },
      ],
    },
  }),
  numbers: surface({
    stats: { component: 'Row', justify: 'between', children: ['_requests', '_errors', '_spend'] },
    _requests: {
      component: 'Stat',
      label: 'Requests',
      value: '1.2M',
      change: '+12% vs last week',
      trend: [3, 5, 4, 8],
    },
    _errors: {
      component: 'Stat',
      label: 'Error rate',
      value: 0.0123,
      tone: 'destructive',
      change: '+0.4%',
      trend: [1, 2, 6],
    },
    _spend: { component: 'Stat', label: 'Spend', value: '$84' },
    progress: { component: 'Progress', label: 'Moving the data', value: 40 },
    unknown: { component: 'Progress', label: 'Waiting for the region' },
    spark: { component: 'Sparkline', label: 'Growth', values: [1, 4, 2, 8], variant: 'bar', tone: 'accent' },
    chart: {
      component: 'Chart',
      label: 'Deploys per day',
      size: 'small',
      kind: 'bar',
      x: 'day',
      data: [
        { day: 'Mon', done: 4, failed: 1 },
        { day: 'Tue', done: 6, failed: 0 },
      ],
      series: [
        { key: 'done', label: 'Done' },
        { key: 'failed', label: 'Failed', tone: 'destructive' },
      ],
    },
    facts: {
      component: 'Facts',
      items: [
        { label: 'Version', value: '218' },
        { label: 'Domain', value: 'harborlight.example', code: true, copy: true },
      ],
    },
  }),
  'lists and tables': surface({
    people: {
      component: 'List',
      label: 'People to ask',
      items: [
        {
          title: 'Mara Lindqvist',
          description: 'Wrote the old templates',
          avatar: { name: 'Mara', tone: 'teal', presence: 'online' },
          action: { label: 'Invite', event: { name: 'invite' } },
        },
        { title: 'Design', icon: 'hash', badge: { label: 'New' }, meta: '9:12', done: { label: 'Added' } },
      ],
    },
    table: {
      component: 'Table',
      caption: 'Backups',
      columns: [
        { label: 'Name', key: 'name' },
        { label: 'Made', key: 'at', format: 'datetime' },
        { label: 'Size', key: 'size', numeric: true },
      ],
      rows: [
        { name: 'Nightly', at: '2026-05-03T02:00:00Z', size: 120 },
        { name: 'Weekly', at: 'never', size: 840 },
      ],
      rowAction: { label: 'Open', action: { event: { name: 'open', context: { name: { '@path': 'name' } } } } },
    },
    none: { component: 'Table', caption: 'Exports', columns: [], rows: [] },
    mismatch: { component: 'Table', columns: [{ label: 'Name' }], rows: [{ name: 'Nightly' }] },
  }),
  'logs and code': surface({
    log: {
      component: 'LogView',
      label: 'Queue worker',
      lines: [
        { omitted: 1234 },
        { time: '09:12:01', level: 'info', text: 'Took 20 messages' },
        { time: '09:12:04', level: 'warn', text: 'The mail server is slow', match: true },
        { time: '09:12:09', level: 'error', text: 'Gave up on 3 messages', match: true },
      ],
    },
    trace: {
      component: 'StackTrace',
      label: 'Stack trace of the checkout error',
      message: 'TypeError: Cannot read properties of undefined',
      frames: [
        { function: 'total', location: 'src/checkout/summary:41:22' },
        { function: 'render', library: true },
        { function: 'commit', library: true },
      ],
    },
    diff: {
      component: 'Diff',
      files: [
        {
          path: 'src/checkout/summary.ts',
          additions: 1,
          deletions: 1,
          lines: [
            { kind: 'removed', number: 41, text: 'return cart.items.total' },
            { kind: 'added', number: 41, text: 'return cart.items?.total ?? 0' },
          ],
        },
      ],
    },
    code: { component: 'Code', text: 'select *\nfrom orders\nwhere total is null' },
    callout: { component: 'Callout', title: 'Three orders have no total', variant: 'warning' },
  }),
}

function choice(picked?: string): Omit<SurfaceComponent, 'id'> {
  return {
    component: 'Choice',
    label: 'How invoices are sent',
    picked,
    action: event,
    options: [
      {
        id: 'queue',
        title: 'In a queue',
        recommended: true,
        description: 'Nothing is lost when the mail server is away.',
        facts: [
          { label: 'Delay', value: '1 min' },
          { label: 'Work', value: '2 days' },
        ],
      },
      {
        id: 'direct',
        title: 'At once',
        facts: [
          { label: 'Delay', value: 'None' },
          { label: 'Work', value: '1 hour' },
        ],
      },
    ],
  }
}
