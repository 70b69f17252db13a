import type { ResourceNodeType } from './resource-types.ts'
import { wholeNumberIssue } from './whole-number.ts'

/** A detail that people can say about a resource of some type. */
export type ConfigField = {
  readonly key: string
  readonly label: string
  readonly kind: 'text' | 'textarea' | 'select' | 'number'
  readonly placeholder?: string
  readonly hint?: string
  readonly options?: readonly string[]
  readonly min?: number
  readonly max?: number
}

export type ConfigIssue = { readonly key: string; readonly message: string }

export const MAX_DETAIL_LENGTH = 4000

const purpose: ConfigField = {
  key: 'purpose',
  label: 'Purpose',
  kind: 'textarea',
  placeholder: 'What should this part of the app do?',
}

const area = (key: string, label: string, placeholder: string, hint?: string): ConfigField => ({
  key,
  label,
  kind: 'textarea',
  placeholder,
  hint,
})

const choice = (key: string, label: string, ...options: readonly string[]): ConfigField => ({
  key,
  label,
  kind: 'select',
  options,
})

export const configFieldsByType: Readonly<Partial<Record<ResourceNodeType, readonly ConfigField[]>>> = {
  website: [
    {
      key: 'title',
      label: 'Site title',
      kind: 'text',
      placeholder: 'My app',
      hint: 'Shown in the browser tab and app header.',
    },
    area(
      'pages',
      'Pages',
      '/ — Home\n/photos — Photo library\n/settings — Account settings',
      'One page per line. Include what people can do there.',
    ),
    choice('access', 'Who can use it', 'Anyone', 'Signed-in members', 'Invited members'),
  ],
  service: [
    area('operations', 'Actions', 'Upload a photo\nSearch the library', 'Requests this service handles for the app.'),
  ],
  database: [
    area(
      'collections',
      'Data to store',
      'Photos: title, owner, file, created date',
      'Describe records, fields and how they relate.',
    ),
  ],
  files: [
    { key: 'fileTypes', label: 'Allowed files', kind: 'text', placeholder: 'Images, PDFs' },
    { key: 'maxUploadMb', label: 'Maximum upload (MB)', kind: 'number', min: 1, max: 1000 },
    choice('access', 'File access', 'Private', 'Public', 'Owner only'),
  ],
  queue: [area('job', 'Work to process', 'Create thumbnails for uploaded photos')],
  workflow: [
    area(
      'steps',
      'Steps',
      'Validate request\nProcess files\nNotify the owner',
      'Describe the sequence and any approval steps.',
    ),
  ],
  schedule: [area('task', 'Task', 'Email each member a daily summary')],
  kv: [area('values', 'Values to store', 'Feature preferences, public profile summaries')],
  vector: [area('content', 'Searchable content', 'Uploaded documents and their source links')],
  sql: [area('tables', 'Tables to use', 'Customers and orders', 'Connection credentials stay in secrets.')],
  auth: [choice('registration', 'Account registration', 'Open registration', 'Invite only', 'Existing accounts only')],
  state: [
    choice('scope', 'One instance per', 'Room', 'User', 'Workspace', 'App'),
    area('state', 'Shared data', 'Room members, messages and presence'),
  ],
  calls: [
    choice('media', 'Call type', 'Audio and video', 'Audio only'),
    choice('roomAccess', 'Who can join', 'Anyone with a link', 'Signed-in members', 'Invited members'),
  ],
  model: [
    area('task', 'AI task', 'Summarize documents with links to sources'),
    choice('responseStyle', 'Response style', 'Conversational', 'Concise answers', 'Structured data'),
  ],
  gateway: [choice('failurePolicy', 'If a model fails', 'Return an error', 'Try a fallback model')],
  browser: [area('task', 'Browser task', 'Create a PDF of an order receipt')],
  container: [area('process', 'Work to run', 'Convert uploaded videos into smaller formats')],
  sandbox: [area('task', 'Code task', 'Run user-provided Python against uploaded CSV files')],
  email: [area('messages', 'Emails to send', 'Welcome email, processing complete, weekly summary')],
  external: [
    area(
      'operations',
      'Actions to use',
      'Create a customer, retrieve an order',
      'Put API keys in secrets, not in this design.',
    ),
  ],
}

export const resourceConfigFields = (type: ResourceNodeType): readonly ConfigField[] => [
  purpose,
  ...(configFieldsByType[type] ?? []),
]

export function checkResourceConfig(
  type: ResourceNodeType,
  config: Readonly<Record<string, string>> = {},
): readonly ConfigIssue[] {
  const fields = resourceConfigFields(type)
  return Object.entries(config).flatMap(([key, value]) => {
    const message = issueOf(
      fields.find(field => field.key === key),
      value,
    )
    return message ? { key, message } : []
  })
}

function issueOf(field: ConfigField | undefined, value: string): string | undefined {
  if (!field) return 'This setting is not available for this resource.'
  const { label, kind, options, min, max } = field
  if (value.length > MAX_DETAIL_LENGTH) return `${label} must be 4,000 characters or fewer.`
  if (value.trim() === '') return undefined
  if (options && !options.includes(value)) return `Choose an available ${label.toLowerCase()} option.`
  return kind === 'number' ? wholeNumberIssue(value, { label, min, max }) : undefined
}
