import { connector } from '#modules/connector/contract.ts'
import type { AgentTask, Connector } from '#modules/connector/data.ts'
import { definePage } from '../actors/outside-pages.ts'
import { guardAttaching } from '../places/bindings.ts'
import { cardOf, connectors, isDown, isPrivate, outcomeOf, signIn, signOut } from '../places/connectors.ts'
import { mayAround } from '../places/scopes.ts'
import type { Change } from '../server/change.ts'
import { notAllowed } from '../server/endpoint.ts'
import { givenFields } from '../server/fields.ts'
import { defineHandlers, type AnyCaller, type Caller } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'

/** A connector's tools are called by its name, as those of the product are. */
const TAKEN = /^(?:account|ask|bot|botChat|card|channel|connector|file|message|project|sandbox|server|thread|web)$/

const tasks = (store: Store) => store.table<AgentTask>('agentTasks')

guardAttaching('connector', (context, id) => {
  const known = connectors.rows(context.store).get(id)
  if (known) connectors.check(known, context)
})

export const connectorModule = defineHandlers(connector, {
  create({ token, ...wanted }, context) {
    checkManaging(context, wanted.placeId)
    if (TAKEN.test(wanted.name)) throw context.refuse('NAME_TAKEN')
    const id = context.newId()
    if (token) signIn(context, id)
    return connectors.create(() => ({ id, ...outcomeOf(context.store, { id, ...wanted }) }))(wanted, context)
  },

  update({ id, token, ...wanted }, context) {
    const known = usable(context, id)
    checkManaging(context, known.placeId)
    if (wanted.name && TAKEN.test(wanted.name)) throw context.refuse('NAME_TAKEN')
    // What somebody signed in to isn't another server's to know.
    const isElsewhere = wanted.url !== undefined && new URL(wanted.url).origin !== new URL(known.url).origin
    if (isElsewhere || (wanted.auth && wanted.auth.kind !== known.auth.kind)) signOut(context, id)
    if (token) signIn(context, id)
    return tryAgain(context, { ...known, ...givenFields(wanted) })
  },

  get: connectors.get,
  refresh: ({ id }, context) => tryAgain(context, usable(context, id)),

  call({ id, tool }, context) {
    const { now: at, refuse, emit } = context
    const { name, protocol, status, tools } = usable(context, id)
    if (protocol === 'a2a') throw refuse('NOT_MCP')
    if (status === 'needsSignIn') throw refuse('NEEDS_SIGN_IN')
    if (status === 'failing') throw refuse('SERVER_FAILED')
    if (!tools.some(known => known.name === tool)) throw refuse('UNKNOWN_TOOL')
    emit('called', { id, name, tool, ok: true, at })
    return { content: [{ type: 'text', text: 'Nothing found: no other machine is asked here.' }], isError: false }
  },

  discoverAgent({ url }, { refuse }) {
    if (isPrivate(url)) throw refuse('SSRF_BLOCKED')
    if (isDown(url)) throw refuse('SERVER_FAILED')
    return cardOf(url)
  },

  delegateTask({ id, text, taskId, contextId }, context) {
    const { store, now: at, newId, refuse, emit } = context
    const { name } = agent(context, id)
    if (taskId && !tasks(store).get(`${id} ${taskId}`)) throw refuse('TASK_NOT_FOUND')
    const task: AgentTask = {
      kind: 'task',
      taskId: taskId ?? newId(),
      contextId: contextId ?? newId(),
      state: 'completed',
      text: 'Nothing to do: no other machine is asked here.',
      artifacts: [],
      history: [{ messageId: newId(), role: 'user', text }],
      timestamp: at,
    }
    tasks(store).put(`${id} ${task.taskId}`, task)
    emit('delegated', { id, name, action: 'send', taskId: task.taskId, state: task.state, ok: true, at })
    return task
  },

  getTask({ id, taskId }, context) {
    agent(context, id)
    const task = tasks(context.store).get(`${id} ${taskId}`)
    if (!task) throw context.refuse('TASK_NOT_FOUND')
    return task
  },

  // Here they all end at once.
  cancelTask({ id, taskId }, context) {
    agent(context, id)
    throw context.refuse(tasks(context.store).get(`${id} ${taskId}`) ? 'NOT_CANCELABLE' : 'TASK_NOT_FOUND')
  },

  startSignIn({ id, redirect }, context) {
    const { name, auth } = usable(context, id)
    if (auth.kind !== 'oauth') throw context.refuse('NOT_OAUTH')
    return { url: signingIn.open(context, { id, name }, redirect) }
  },

  finishSignIn({ id }, context) {
    const known = usable(context, id)
    if (known.auth.kind !== 'oauth') throw context.refuse('NOT_OAUTH')
    signIn(context, id)
    return tryAgain(context, known)
  },

  remove: ({ id }, context) => {
    const known = connectors.get({ id }, context)
    checkManaging(context, known.placeId)
    return connectors.change(context, known, { status: 'removed', tools: [], agentCard: undefined, error: undefined })
  },
  erase(on, context) {
    const known = connectors.getIfAny(on, context)
    if (known) checkManaging(context, known.placeId)
    return connectors.remove(on, context)
  },
  listForPlace: connectors.list,
})

/** To use one, or to sign in to it, the right to write in its place is enough. */
function checkManaging({ store, userId }: Caller<never>, placeId: string) {
  if (!mayAround(store, userId, placeId, 'can_manage_connectors')) throw notAllowed()
}

const signingIn = definePage('connector sign-in', ({ id, name }: Pick<Connector, 'id' | 'name'>) => ({
  title: `Connect ${name}`,
  text: 'The tool’s own sign-in would stand here.',
  button: 'Let harborloom in',
  press(change) {
    signIn(change, id)
    const known = connectors.rows(change.store).get(id)
    if (known && known.status !== 'removed') tryAgain(change, known)
  },
}))

const tryAgain = (change: Change, wanted: Connector) => {
  const known = connectors.rows(change.store).get(wanted.id) ?? wanted
  return connectors.change(change, known, { ...wanted, ...outcomeOf(change.store, wanted) }, 'updated')
}

function usable(context: AnyCaller & Caller<'REMOVED'>, id: string): Connector {
  const known = connectors.get({ id }, context)
  if (known.status === 'removed') throw context.refuse('REMOVED')
  return known
}

function agent(
  context: AnyCaller & Caller<'REMOVED' | 'NOT_A2A' | 'NEEDS_SIGN_IN' | 'SERVER_FAILED'>,
  id: string,
): Connector {
  const known = usable(context, id)
  if (known.protocol !== 'a2a') throw context.refuse('NOT_A2A')
  if (known.status === 'needsSignIn') throw context.refuse('NEEDS_SIGN_IN')
  if (known.status === 'failing') throw context.refuse('SERVER_FAILED')
  return known
}
