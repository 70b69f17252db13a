import { safeRecord, z } from '#core/zod.ts'
import { dateTime, filledText } from '../fields.ts'

export const webAddress = z.url({ protocol: /^https?$/ })
const anyFields = safeRecord(z.string(), z.unknown())

export const connectorName = z
  .string()
  .regex(
    /^[a-z][a-zA-Z0-9]*$/,
    'Write a name as one word that starts with a lower-case letter, such as "docs" or "issueTracker"',
  )
const secret = z
  .string()
  .regex(/^CONNECTOR_[A-Z0-9_]+$/, 'Name a secret that starts with CONNECTOR_, such as CONNECTOR_DOCS_TOKEN')
  .optional()
  .describe('A stored secret. Left out, it is the one given once as `token`')
const header = z.string().regex(/^[A-Za-z][A-Za-z0-9-]{0,63}$/, 'Use a valid HTTP header name, such as "X-API-Key"')

export const Protocol = z.enum(['mcp', 'a2a']).describe('A remote MCP server, or an external A2A agent')

/** How the backend signs in to the connector. */
export type Auth = z.output<typeof Auth>
export const Auth = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('none') }),
  z.object({ kind: z.literal('token'), secret }),
  z.object({ kind: z.literal('apiKey'), header: header.default('X-API-Key'), secret }),
  z.object({ kind: z.literal('oauth') }),
])

export const approval = z
  .array(z.string())
  .describe('The tools or agent actions that wait for a person’s yes before each call. "*" stands for every one')

/** Write-only: no answer and no event has it. */
export const token = filledText(4000).describe('A bearer token or API key, stored for this connector alone')

export const Tool = z.object({
  name: z.string(),
  description: z.string(),
  input: anyFields.describe('The JSON Schema of its input, as the server reports it'),
})

export const AgentSkill = z.object({
  id: z.string(),
  name: z.string(),
  description: z.string(),
  tags: z.array(z.string()),
})

/** What an external agent says about itself. */
export type AgentCard = z.output<typeof AgentCard>
export const AgentCard = z.object({
  name: z.string(),
  description: z.string(),
  version: z.string(),
  url: webAddress.describe('Where it is spoken to, chosen from the addresses it names'),
  protocolVersion: z.string(),
  streaming: z.boolean(),
  skills: z.array(AgentSkill),
})

export const AgentArtifact = z.object({
  id: z.string(),
  name: z.string(),
  description: z.string().optional(),
  text: z.string().optional(),
  urls: z.array(z.string()).optional(),
  data: z.unknown().optional(),
})

export const AgentMessage = z.object({ messageId: z.string(), role: z.enum(['user', 'agent']), text: z.string() })

export type AgentTask = z.output<typeof AgentTask>
export const AgentTask = z.object({
  kind: z.enum(['task', 'message']).describe('Whether the agent answered with a task or a plain message'),
  taskId: z.string().optional(),
  contextId: z.string().optional().describe('The conversation that the task belongs to'),
  messageId: z.string().optional(),
  state: z.string(),
  text: z.string(),
  artifacts: z.array(AgentArtifact),
  history: z.array(AgentMessage),
  timestamp: z.string().optional(),
  metadata: anyFields.optional(),
})

export type Connector = z.output<typeof Connector>
export const Connector = z.object({
  id: z.string(),
  placeId: z.string().describe('Where it was made. Bindings attach it there and elsewhere'),
  name: connectorName.describe('Sessions call its tools `<name>.<tool>`'),
  protocol: Protocol.optional().describe('Absent means `mcp`'),
  url: webAddress,
  auth: Auth,
  approval,
  status: z.enum(['connected', 'needsSignIn', 'failing', 'removed']),
  error: z.string().optional().describe('Why it is failing or needs a sign-in'),
  tools: z.array(Tool).describe('As of the last refresh'),
  agentCard: AgentCard.optional(),
  createdBy: z.string(),
  createdAt: dateTime,
  updatedAt: dateTime,
})
