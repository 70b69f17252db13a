import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { dateTime, Erased, id } from '../fields.ts'
import { offeredAs, offeredFreely, offeredOnApproval } from '../offered.ts'
import { newestFirst } from '../paging.ts'
import { agentCommands } from './agent-commands.ts'
import * as data from './data.ts'
import { nameTaken, noAnswer, notFound, notFoundOrRemoved, notOauth } from './refusals.ts'

const { AgentArtifact, AgentCard, AgentMessage, AgentSkill, AgentTask, approval, Auth, Connector, Protocol, Tool } =
  data
const { connectorName: name, token, webAddress } = data

const ById = z.object({ id })
const redirect = z.url().describe('Where the server sends the person with a code')

const reading = { effect: 'read', capability: 'connector.read' } as const
const writing = { ...offeredFreely, effect: 'write', capability: 'connector.write' } as const
const destroying = { effect: 'destructive', capability: 'connector.write' } as const
const topic = 'connectors:{id}'
const signsIn = 'Signs everybody here in to this connector'

export const connector = defineContract({
  name: 'connector',
  description: 'The outside tools that places use: remote MCP servers, and external agents that take tasks.',
  data: { Connector, Tool, Auth, AgentSkill, AgentCard, AgentArtifact, AgentMessage, AgentTask },
  requestIds: { keepHours: 24 },
  commands: {
    create: {
      ...writing,
      description: 'Add a remote MCP server or an external agent in a place, and read its tools or its card.',
      consequence: 'Connects an outside server to everybody here',
      input: z.object({
        placeId: id,
        name,
        url: webAddress,
        protocol: Protocol.default('mcp'),
        auth: Auth.default({ kind: 'none' }),
        approval: approval.default([]),
        token: token.optional(),
      }),
      output: Connector,
      errors: { ALREADY_CREATED: { status: 409, message: 'This owner already holds one' }, ...nameTaken },
      emits: ['created'],
      example: { placeId: 'server:s-1', name: 'docs', url: 'https://docs.example.com/mcp' },
    },
    update: {
      ...writing,
      description:
        'Change a connector’s name, protocol, address, sign-in or approvals, and read its tools or card again.',
      consequence: ({ approval: waiting }: { readonly approval?: unknown }) =>
        waiting === undefined
          ? 'Changes how everybody here reaches this connector'
          : { never: 'It could free itself from asking' },
      input: z.object({
        id,
        name: name.optional(),
        protocol: Protocol.optional(),
        url: webAddress.optional(),
        auth: Auth.optional(),
        approval: approval.optional(),
        token: token.optional(),
      }),
      output: Connector,
      errors: { ...notFoundOrRemoved, ...nameTaken },
      emits: ['updated'],
      example: { id: 'connector-1', name: 'handbook' },
    },
    get: {
      ...offeredAs('Read a connector', 'Reading a connector'),
      ...reading,
      description: 'Show one connector with its tools or agent card.',
      input: ById,
      output: Connector,
      errors: notFound,
      example: { id: 'connector-1' },
    },
    refresh: {
      ...writing,
      description: 'Read a connector’s tools or agent card again, and keep how that went.',
      consequence: null,
      input: ById,
      output: Connector,
      errors: notFoundOrRemoved,
      emits: ['updated'],
      example: { id: 'connector-1' },
    },
    call: {
      ...writing,
      description: 'Call one tool of an MCP server.',
      consequence: 'Uses this tool as you',
      input: z.object({ id, tool: id, input: z.unknown().default({}) }),
      output: z.object({ content: z.unknown(), isError: z.boolean() }),
      errors: {
        ...notFoundOrRemoved,
        ...noAnswer,
        NOT_MCP: { status: 409, message: 'This connector uses A2A; call connector.delegateTask instead' },
        UNKNOWN_TOOL: { status: 404, message: 'The server has no tool with this name' },
      },
      emits: ['called'],
      example: { id: 'connector-1', tool: 'search', input: { query: 'holidays' } },
    },
    ...agentCommands,
    startSignIn: {
      ...writing,
      description: 'Start a sign-in with OAuth. Answers the address to open.',
      consequence: signsIn,
      input: z.object({ id, redirect }),
      output: z.object({ url: z.url() }),
      errors: notOauth,
      example: { id: 'connector-1', redirect: 'https://harborloom.example.com/connected' },
    },
    finishSignIn: {
      ...writing,
      description: 'Complete a sign-in with the code that came back to `redirect`, and read the tools.',
      consequence: signsIn,
      input: z.object({ id, code: id, redirect }),
      output: Connector,
      errors: notOauth,
      emits: ['updated'],
      example: { id: 'connector-1', code: 'code-1', redirect: 'https://harborloom.example.com/connected' },
    },
    remove: {
      ...offeredOnApproval('Removed a connector', 'Removing a connector'),
      ...destroying,
      description: 'Take a connector’s tools away from every place. It stays listed as removed.',
      consequence: 'Removes this connector everywhere',
      input: ById,
      output: Connector,
      errors: notFound,
      emits: ['updated'],
      example: { id: 'connector-1' },
    },
    erase: {
      ...offeredOnApproval('Erased a connector', 'Erasing a connector'),
      ...destroying,
      description: 'Take a connector out for good, as when its project is removed.',
      consequence: 'Deletes this connector',
      input: ById,
      output: Erased,
      errors: {},
      emits: ['erased'],
      example: { id: 'connector-1' },
    },
    listForPlace: {
      ...offeredAs('Listed connectors', 'Listing connectors'),
      ...reading,
      description: 'List the connectors made in a place, newest first, a page at a time.',
      input: z.object({ placeId: id, ...newestFirst }),
      output: z.array(Connector),
      errors: {},
      example: { placeId: 'server:s-1' },
    },
  },
  events: {
    created: { description: 'A connector was added.', topic, payload: Connector },
    updated: {
      description: 'A connector’s settings, tools, agent card or status changed. The payload is the connector now.',
      topic,
      payload: Connector,
    },
    erased: {
      description: 'A connector was taken out.',
      topic,
      payload: z.object({ id: z.string(), placeId: z.string().optional() }),
    },
    called: {
      description: 'A tool of an MCP server was called. What went in and came out is never told.',
      topic,
      payload: z.object({ id: z.string(), name, tool: z.string(), ok: z.boolean(), at: dateTime }),
    },
    delegated: {
      description: 'A task was sent to an external agent, or canceled. What was said is never told.',
      topic,
      payload: z.object({
        id: z.string(),
        name,
        action: z.enum(['send', 'cancel']),
        taskId: z.string().optional(),
        state: z.string().optional(),
        ok: z.boolean(),
        at: dateTime,
      }),
    },
  },
})
