import { connectionLabel } from './connection-label.ts'
import type { DesignNode } from './design-graph.ts'
import { type ResourceNodeType } from './resource-types.ts'
import { samples } from './setting-samples.ts'

type TemplateNode = Pick<DesignNode, 'id' | 'type' | 'name' | 'setting' | 'x' | 'y'>

/** A small design of connected resources to begin with. */
export type AppTemplate = {
  readonly id: string
  readonly category: string
  readonly title: string
  readonly description: string
  /** What it is good for. */
  readonly when: string
  readonly tradeoffs: readonly string[]
  readonly nodes: readonly TemplateNode[]
  readonly edges: readonly { readonly from: string; readonly to: string; readonly label: string }[]
  /** It has resources that apps can't have here yet. */
  readonly unavailableReason?: string
}

const unavailableKinds: Readonly<Partial<Record<ResourceNodeType, string>>> = {
  workflow: 'Workflow',
  vector: 'Vector search',
  calls: 'Video rooms',
  turn: 'Connection relay',
  browser: 'Browser automation',
}

type Row = readonly [id: string, type: ResourceNodeType, name: string, setting: string, x: number, y: number]
type Draft = Omit<AppTemplate, 'nodes' | 'edges' | 'unavailableReason'> & {
  readonly nodes: readonly Row[]
  readonly edges: readonly (readonly [from: string, to: string])[]
}

function template({ nodes, edges, tradeoffs, ...rest }: Draft): AppTemplate {
  const types = new Map(nodes.map(([id, type]) => [id, type]))
  const missing = new Set(nodes.flatMap(([, type]) => unavailableKinds[type] ?? []))
  const unavailableReason =
    missing.size > 0
      ? `For design exploration only. ${[...missing].join(', ')} isn't available in this app yet.`
      : undefined
  return {
    ...rest,
    tradeoffs: unavailableReason ? [unavailableReason, ...tradeoffs] : tradeoffs,
    nodes: nodes.map(([id, type, name, setting, x, y]) => ({ id, type, name, setting, x, y })),
    edges: edges.flatMap(([from, to]) => {
      const source = types.get(from)
      const target = types.get(to)
      const label = source && target && connectionLabel(source, target)
      return label ? { from, to, label } : []
    }),
    ...(unavailableReason && { unavailableReason }),
  }
}

export const appTemplates: readonly AppTemplate[] = [
  template({
    id: 'web-app',
    category: 'Start an app',
    title: 'Web app with a database',
    description: 'A browser app, an API, and structured app data.',
    when: 'Start a dashboard, directory, or CRUD application with persistent records.',
    tradeoffs: ['Add sign-in and authorization before exposing private data.'],
    nodes: [
      ['web', 'website', 'Web app', 'dist', 40, 40],
      ['api', 'service', 'App API', 'src/index.ts', 340, 40],
      ['db', 'database', 'App database', 'DB', 640, 40],
    ],
    edges: [
      ['web', 'api'],
      ['api', 'db'],
    ],
  }),
  template({
    id: 'async-jobs',
    category: 'Jobs & automation',
    title: 'Background jobs',
    description: 'Accept a request quickly and process the work through a queue.',
    when: 'Run uploads, notifications, or other jobs that can finish after the response.',
    tradeoffs: ['Results arrive later; show progress or job status in the app.'],
    nodes: [
      ['producer', 'service', 'Job API', 'src/jobs-api.ts', 40, 40],
      ['queue', 'queue', 'Job queue', '3', 340, 40],
      ['consumer', 'service', 'Job processor', 'src/jobs.ts', 640, 40],
    ],
    edges: [
      ['producer', 'queue'],
      ['queue', 'consumer'],
    ],
  }),
  template({
    id: 'scheduled-work',
    category: 'Jobs & automation',
    title: 'Scheduled work',
    description: 'Run a recurring task and store its results.',
    when: 'Refresh data, produce reports, or perform periodic maintenance.',
    tradeoffs: ['The schedule uses UTC; check the intended local time.'],
    nodes: [
      ['schedule', 'schedule', 'Hourly schedule', '0 * * * *', 40, 40],
      ['job', 'service', 'Scheduled job', 'src/scheduled.ts', 340, 40],
      ['results', 'database', 'Job results', 'RESULTS', 640, 40],
    ],
    edges: [
      ['schedule', 'job'],
      ['job', 'results'],
    ],
  }),
  template({
    id: 'durable-process',
    category: 'Jobs & automation',
    title: 'Multi-step process',
    description: 'Keep progress across retries, waits, and several steps.',
    when: 'Build onboarding, document processing, or a process that waits for an external event.',
    tradeoffs: [],
    nodes: [
      ['api', 'service', 'Process API', 'src/process.ts', 40, 40],
      ['workflow', 'workflow', 'App process', 'AppProcess', 340, 40],
      ['records', 'database', 'Process records', 'PROCESSES', 640, 40],
    ],
    edges: [
      ['api', 'workflow'],
      ['workflow', 'records'],
    ],
  }),
  template({
    id: 'ai-retrieval',
    category: 'AI',
    title: 'Search your documents',
    description: 'Store documents and search their embeddings for relevant passages.',
    when: 'Add semantic search or retrieve source material for an AI answer.',
    tradeoffs: [],
    nodes: [
      ['search', 'service', 'Document search', 'src/search.ts', 40, 210],
      ['documents', 'files', 'Source documents', 'DOCUMENTS', 340, 40],
      ['embedding', 'model', 'Embedding model', '@cf/baai/bge-base-en-v1.5', 340, 210],
      ['index', 'vector', 'Document index', '768', 640, 210],
    ],
    edges: [
      ['search', 'documents'],
      ['search', 'embedding'],
      ['search', 'index'],
    ],
  }),
  template({
    id: 'realtime-rooms',
    category: 'Live collaboration',
    title: 'Live rooms',
    description: 'Coordinate live connections and state for each room.',
    when: 'Build collaborative tools, chat rooms, or multiplayer sessions.',
    tradeoffs: ['Choose room IDs and enforce membership before joining.'],
    nodes: [
      ['web', 'website', 'Room client', 'dist', 40, 40],
      ['api', 'service', 'Room gateway', 'src/rooms.ts', 340, 40],
      ['room', 'state', 'Room state', 'Room', 640, 40],
    ],
    edges: [
      ['web', 'api'],
      ['api', 'room'],
    ],
  }),
  template({
    id: 'file-uploads',
    category: 'Files & data',
    title: 'File uploads',
    description: 'Store uploaded files separately from searchable metadata.',
    when: 'Add photos, attachments, or document uploads to an app.',
    tradeoffs: ['Upload access and download access need separate checks.'],
    nodes: [
      ['api', 'service', 'Upload API', 'src/uploads.ts', 40, 120],
      ['files', 'files', 'Uploads', 'UPLOADS', 340, 40],
      ['metadata', 'database', 'File metadata', 'FILE_METADATA', 340, 230],
    ],
    edges: [
      ['api', 'files'],
      ['api', 'metadata'],
    ],
  }),
  template({
    id: 'read-cache',
    category: 'Files & data',
    title: 'Read-heavy settings',
    description: 'Serve small shared values that can tolerate delayed updates.',
    when: 'Distribute public settings or infrequently updated lookup data.',
    tradeoffs: ['Shared values can take time to update; use another approach for locks or precise counters.'],
    nodes: [
      ['api', 'service', 'Settings API', 'src/settings.ts', 40, 40],
      ['settings', 'kv', 'Shared settings', 'SETTINGS', 340, 40],
    ],
    edges: [['api', 'settings']],
  }),
  template({
    id: 'signed-in-app',
    category: 'Start an app',
    title: 'App with member accounts',
    description: 'A website with sign-in and private records.',
    when: 'Build a member dashboard, team workspace, or customer portal.',
    tradeoffs: ['Signing in does not grant access to every record; check membership on each request.'],
    nodes: [
      ['web', 'website', 'Member app', 'dist', 40, 40],
      ['auth', 'auth', 'Member sign-in', 'Email link', 340, 40],
      ['api', 'service', 'Member API', 'src/members.ts', 640, 40],
      ['db', 'database', 'Private records', 'MEMBERS', 40, 230],
    ],
    edges: [
      ['web', 'auth'],
      ['web', 'api'],
      ['api', 'auth'],
      ['api', 'db'],
    ],
  }),
  template({
    id: 'existing-database',
    category: 'Start an app',
    title: 'App on an existing database',
    description: 'Build a new interface around data you already keep in SQL.',
    when: 'Connect an existing PostgreSQL or MySQL application database.',
    tradeoffs: ['Keep credentials on the server and start with the narrowest database permissions.'],
    nodes: [
      ['web', 'website', 'Data dashboard', 'dist', 40, 40],
      ['api', 'service', 'Database API', 'src/data.ts', 340, 40],
      ['db', 'sql', 'Existing database', 'DATABASE_URL', 640, 40],
    ],
    edges: [
      ['web', 'api'],
      ['api', 'db'],
    ],
  }),
  template({
    id: 'webhook-inbox',
    category: 'Jobs & automation',
    title: 'Webhook inbox',
    description: 'Accept external events, queue them, and keep a processing record.',
    when: 'React to payments, repository changes, or events from another service.',
    tradeoffs: ['Events may repeat or arrive out of order.'],
    nodes: [
      ['api', 'service', 'Event receiver', 'src/webhooks.ts', 40, 40],
      ['queue', 'queue', 'Incoming events', '3', 340, 40],
      ['worker', 'service', 'Event processor', 'src/events.ts', 640, 40],
      ['db', 'database', 'Event history', 'EVENTS', 40, 230],
    ],
    edges: [
      ['api', 'queue'],
      ['queue', 'worker'],
      ['worker', 'db'],
    ],
  }),
  template({
    id: 'email-notifications',
    category: 'Jobs & automation',
    title: 'Email notifications',
    description: 'Queue notifications and keep delivery attempts out of the request path.',
    when: 'Send receipts, account updates, or product notifications.',
    tradeoffs: ['Retries can send duplicate messages unless the sender supports deduplication.'],
    nodes: [
      ['api', 'service', 'Notification API', 'src/notifications.ts', 40, 40],
      ['queue', 'queue', 'Notification queue', '3', 340, 40],
      ['sender', 'service', 'Notification sender', 'src/send.ts', 640, 40],
      ['email', 'email', 'App email', samples.email, 40, 230],
      ['db', 'database', 'Delivery history', 'DELIVERIES', 340, 230],
    ],
    edges: [
      ['api', 'queue'],
      ['queue', 'sender'],
      ['sender', 'email'],
      ['sender', 'db'],
    ],
  }),
  template({
    id: 'scheduled-reports',
    category: 'Jobs & automation',
    title: 'Scheduled reports',
    description: 'Generate a recurring report from records and store a downloadable file.',
    when: 'Produce daily summaries, exports, or recurring team reports.',
    tradeoffs: [],
    nodes: [
      ['schedule', 'schedule', 'Daily report', '0 0 * * *', 40, 40],
      ['job', 'workflow', 'Report process', 'ReportProcess', 340, 40],
      ['db', 'database', 'Report data', 'REPORT_DATA', 640, 40],
      ['files', 'files', 'Generated reports', 'REPORTS', 40, 230],
    ],
    edges: [
      ['schedule', 'job'],
      ['job', 'db'],
      ['job', 'files'],
    ],
  }),
  template({
    id: 'approval-process',
    category: 'Jobs & automation',
    title: 'Approval process',
    description: 'Save a request, wait for a decision, and continue a durable process.',
    when: 'Review applications, approve content, or manage a human decision.',
    tradeoffs: [],
    nodes: [
      ['web', 'website', 'Review inbox', 'dist', 40, 40],
      ['api', 'service', 'Review API', 'src/reviews.ts', 340, 40],
      ['process', 'workflow', 'Approval process', 'ApprovalProcess', 640, 40],
      ['db', 'database', 'Decision history', 'DECISIONS', 40, 230],
    ],
    edges: [
      ['web', 'api'],
      ['api', 'process'],
      ['process', 'db'],
    ],
  }),
  template({
    id: 'batch-imports',
    category: 'Files & data',
    title: 'Large file imports',
    description: 'Upload a source file and import its records in resumable steps.',
    when: 'Import spreadsheets, datasets, or customer records without a long request.',
    tradeoffs: ['Validate before changing records and show row-level errors.'],
    nodes: [
      ['api', 'service', 'Import API', 'src/imports.ts', 40, 40],
      ['files', 'files', 'Import files', 'IMPORTS', 340, 40],
      ['queue', 'queue', 'Import queue', '3', 640, 40],
      ['process', 'service', 'Import processor', 'queues/imports.ts', 640, 230],
      ['db', 'database', 'Import records', 'RECORDS', 340, 230],
    ],
    edges: [
      ['api', 'files'],
      ['api', 'queue'],
      ['api', 'db'],
      ['queue', 'process'],
      ['process', 'files'],
      ['process', 'db'],
    ],
  }),
  template({
    id: 'ai-assistant',
    category: 'AI',
    title: 'AI chat assistant',
    description: 'A chat interface with model responses and saved conversations.',
    when: 'Add an assistant that answers questions or helps with app tasks.',
    tradeoffs: ['Model responses can be wrong; confirm consequential actions.'],
    nodes: [
      ['web', 'website', 'Assistant chat', 'dist', 40, 40],
      ['api', 'service', 'Assistant API', 'src/assistant.ts', 340, 40],
      ['model', 'model', 'Answer model', '@cf/meta/llama-3.1-8b-instruct', 640, 40],
      ['db', 'database', 'Conversations', 'CONVERSATIONS', 40, 230],
    ],
    edges: [
      ['web', 'api'],
      ['api', 'model'],
      ['api', 'db'],
    ],
  }),
  template({
    id: 'content-review',
    category: 'AI',
    title: 'AI-assisted content review',
    description: 'Use a model to draft a review and save it for a person to decide.',
    when: 'Triage submitted text, suggest labels, or draft moderation notes.',
    tradeoffs: ['Model advice needs evaluation and a human appeal path.'],
    nodes: [
      ['api', 'service', 'Submission API', 'src/submissions.ts', 40, 40],
      ['queue', 'queue', 'Review queue', '3', 340, 40],
      ['worker', 'service', 'Review assistant', 'src/review.ts', 640, 40],
      ['model', 'model', 'Review model', '@cf/meta/llama-3.1-8b-instruct', 40, 230],
      ['db', 'database', 'Review suggestions', 'REVIEWS', 340, 230],
    ],
    edges: [
      ['api', 'queue'],
      ['queue', 'worker'],
      ['worker', 'model'],
      ['worker', 'db'],
    ],
  }),
  template({
    id: 'code-playground',
    category: 'Start an app',
    title: 'Code playground',
    description: 'Run submitted code in an isolated environment and save selected outputs.',
    when: 'Build exercises, data experiments, or an interactive coding tool.',
    tradeoffs: ['Isolation still needs execution limits and restricted network access.'],
    nodes: [
      ['web', 'website', 'Code editor', 'dist', 40, 40],
      ['api', 'service', 'Execution API', 'src/execute.ts', 340, 40],
      ['sandbox', 'sandbox', 'Code runner', '300', 640, 40],
      ['files', 'files', 'Saved outputs', 'OUTPUTS', 40, 230],
    ],
    edges: [
      ['web', 'api'],
      ['api', 'sandbox'],
      ['sandbox', 'files'],
    ],
  }),
  template({
    id: 'video-rooms',
    category: 'Live collaboration',
    title: 'Video meeting rooms',
    description: 'Coordinate room membership and issue access to audio, video, and network relays.',
    when: 'Add live meetings, interviews, or group calls.',
    tradeoffs: [],
    nodes: [
      ['web', 'website', 'Meeting client', 'dist', 40, 40],
      ['api', 'service', 'Meeting API', 'src/meetings.ts', 340, 40],
      ['state', 'state', 'Room membership', 'MeetingRoom', 640, 40],
      ['calls', 'calls', 'Meeting media', 'CALLS_API_KEY', 40, 230],
      ['turn', 'turn', 'Connection relay', '3600', 340, 230],
    ],
    edges: [
      ['web', 'api'],
      ['api', 'state'],
      ['api', 'calls'],
      ['api', 'turn'],
    ],
  }),
  template({
    id: 'page-captures',
    category: 'Files & data',
    title: 'Page screenshots and PDFs',
    description: 'Render a page in a browser and save the result as a file.',
    when: 'Generate receipts, page previews, or PDF exports.',
    tradeoffs: [],
    nodes: [
      ['api', 'service', 'Capture API', 'src/captures.ts', 40, 40],
      ['queue', 'queue', 'Capture queue', '3', 340, 40],
      ['worker', 'service', 'Capture worker', 'src/capture.ts', 640, 40],
      ['browser', 'browser', 'Page browser', 'BROWSER', 40, 230],
      ['files', 'files', 'Captured pages', 'CAPTURES', 340, 230],
    ],
    edges: [
      ['api', 'queue'],
      ['queue', 'worker'],
      ['worker', 'browser'],
      ['worker', 'files'],
    ],
  }),
]
