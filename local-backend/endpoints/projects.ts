import { z } from '#core/zod.ts'
import type { Channel } from '#modules/channel/data.ts'
import { project as projectContract } from '#modules/project/contract.ts'
import { projectName, type Project } from '#modules/project/data.ts'
import { write } from '../actors/sessions.ts'
import { coordinatorSession } from '../actors/coordinator.ts'
import { addChannel } from '../modules/channel.ts'
import { members } from '../places/members.ts'
import { homes, peopleIn, seenPlace, seesChannel, type Place } from '../places/places.ts'
import { addProject, projects } from '../places/projects.ts'
import { grants, letSee } from '../places/rights.ts'
import { managesProject, mayInScope, projectOf } from '../places/scopes.ts'
import type { MakeChange } from '../server/change.ts'
import type { Call } from '../server/commands.ts'
import { notAllowed, Refusal, type Ask, type Routes } from '../server/endpoint.ts'
import { knownAnswer, rememberAnswer } from '../server/repeated.ts'
import type { Store } from '../server/store.ts'
import { plainEndpoint } from './plain.ts'
import { applySetup, exportOf, setupOf } from './project-setup.ts'
import { removeRows } from './project-removal.ts'

const id = z.string().min(1)
const Effort = z.enum(['low', 'medium', 'high']).nullable()

const New = z.object({
  serverId: id,
  name: projectName,
  purpose: z.string(),
  from: z.object({ name: z.string(), channelId: z.string(), link: z.string() }).optional(),
  defaults: z.object({
    coordinator: z.string().nullable(),
    threads: z.string().nullable(),
    effort: z.object({ coordinator: Effort, threads: Effort }),
    alwaysPr: z.boolean(),
  }),
})
const ById = z.object({ projectId: id })
const SaveTemplate = ById.extend({ scopeId: id, name: projectName, description: z.string().optional() })
const FromTemplate = z.object({ scopeId: id, templateId: id, name: projectName })
const Clone = z.object({ sourceProjectId: id, name: projectName, targetScopeId: id.optional() })
const Removal = ById.extend({ removeStore: z.boolean().optional() })

/** So many instructions or tasks of a template are made without a pause that others would notice. */
const MAX_PARTS = 500

type Tools = {
  readonly store: Store
  readonly call: Call
  readonly change: MakeChange
  readonly person: (ask: Ask) => string
}

/** Whole projects: made, copied, saved, and taken away. */
export function projectRoutes({ store, call, change, person }: Tools): Routes {
  /**
   * A project is a channel with more to it, and everybody in the server works in it. One that carries on what only some
   * people see is for the same people.
   */
  function make(userId: string, scopeId: string, { name, topic, source }: Wanted): Project {
    const serverId = scopeId.replace(/^server:/, '')
    if (!mayInScope(store, userId, `server:${serverId}`, 'write', 'can_create_projects')) {
      throw notAllowed('You can’t start a project in this server.')
    }
    const viewers = source && viewersOf(store, source, serverId)
    return change(context => {
      const channel: Channel = {
        id: context.newId(),
        serverId,
        name,
        kind: 'text',
        archived: false,
        ...(topic && { topic }),
        ...(viewers && { private: true }),
      }
      if (viewers) letSee(context, channel, [`user:${userId}`, ...viewers], userId)
      addChannel(context, channel)
      const all = [...members(store, serverId).values()].filter(({ memberId }) => seesChannel(store, memberId, channel))
      const maker = all.filter(({ memberId }) => memberId === userId)
      const others = all.filter(({ memberId }) => memberId !== userId)
      const list = [...maker, ...others].map(({ memberId, kind }) => ({ id: memberId, kind, rights: RIGHTS }))
      return addProject(context, { id: channel.id, name, members: list })
    })
  }

  function sourceOf(userId: string, id: string): Place {
    const place = seenPlace(store, userId, `channel:${id}`) ?? seenPlace(store, userId, `dm:${id}`)
    if (!place) throw notAllowed()
    return place
  }

  function read(userId: string, projectId: string): Project {
    const known = projectOf(store, userId, projectId, 'read')
    if (!known) throw new Refusal(404, 'NOT_FOUND', 'No project with this id')
    return known
  }

  /** Makes something once, however often it is asked for with the same id. */
  const making = <Shape extends z.ZodRawShape>(
    schema: z.ZodObject<Shape>,
    work: (input: z.output<z.ZodObject<Shape>>, ask: Ask) => unknown,
  ) =>
    plainEndpoint(z.looseObject({ requestId: id.optional() }), ({ requestId, ...input }, ask) => {
      const request = `${person(ask)} ${ask.url.pathname} ${requestId}`
      const known = requestId && knownAnswer(store, request)
      if (known) return known.answer
      const answer = work(schema.parse(input), ask)
      if (requestId) change(() => rememberAnswer(store, request, answer, projectContract.requestIds.keepHours))
      return answer
    })

  return {
    'POST /projects/create': making(New, ({ serverId, name, purpose, from, defaults }, ask) => {
      const userId = person(ask)
      const source = from && sourceOf(userId, from.channelId)
      const { id: groupId } = make(userId, serverId, { name, topic: purpose, source })
      applySetup(call, { userId, placeId: groupId }, setupFrom(defaults))
      if (from) {
        const text = `This project comes from [${from.name}](${from.link}). Tell me what to start with.`
        change(context => write(context, coordinatorSession(groupId), { type: 'text', text }))
      }
      return { data: { groupId } }
    }),

    'POST /projects/save-template': making(SaveTemplate, ({ projectId, ...fields }, ask) => {
      const userId = person(ask)
      read(userId, projectId)
      const setup = setupOf(call, { userId, placeId: projectId })
      const wanted = { ...fields, sourceProjectId: projectId, setup }
      return { data: { template: call(userId, projectContract, 'saveTemplate', wanted) } }
    }),

    'POST /projects/from-template': making(FromTemplate, ({ scopeId, templateId, name }, ask) => {
      const userId = person(ask)
      const { setup } = call(userId, projectContract, 'getTemplate', { scopeId, id: templateId })
      if (Object.values(setup).some(parts => parts.length > MAX_PARTS)) {
        throw new Refusal(413, 'TOO_LARGE', 'This template has too much in it.')
      }
      const made = make(userId, scopeId, { name })
      return { data: { project: made, warnings: applySetup(call, { userId, placeId: made.id }, setup) } }
    }),

    'POST /projects/clone': making(Clone, ({ sourceProjectId, name, targetScopeId }, ask) => {
      const userId = person(ask)
      read(userId, sourceProjectId)
      const setup = setupOf(call, { userId, placeId: sourceProjectId })
      const made = make(userId, targetScopeId ?? homes(store).get(sourceProjectId) ?? '', {
        name,
        source: seenPlace(store, userId, `channel:${sourceProjectId}`),
      })
      return { data: { project: made, warnings: applySetup(call, { userId, placeId: made.id }, setup) } }
    }),

    'POST /projects/export': plainEndpoint(ById, ({ projectId }, ask) => {
      const userId = person(ask)
      return { data: exportOf(call, { userId, placeId: projectId }, read(userId, projectId)) }
    }),

    'POST /project-rows/remove': plainEndpoint(Removal, ({ projectId, removeStore = false }, ask) => {
      const userId = person(ask)
      if (!projects(store).get(projectId)) throw new Refusal(404, 'NOT_FOUND', 'No project with this id')
      if (!managesProject(store, userId, projectId)) throw notAllowed()
      return { data: removeRows(call, change, { userId, projectId, removeStore }) }
    }),
  }
}

type Wanted = {
  readonly name: string
  readonly topic?: string
  /** The place that it carries on. */
  readonly source?: Place | undefined
}

/** The people and roles who see a place that isn't open to its whole server. */
function viewersOf(store: Store, place: Place, serverId: string): string[] | undefined {
  if ('channel' in place && !place.channel.private) return undefined
  // Roles are a server's own.
  if ('chat' in place || place.channel.serverId !== serverId) return peopleIn(store, place).map(id => `user:${id}`)
  const { id } = place.channel
  const all = [...grants(store, `server:${serverId}`).values()]
  return all.filter(({ object }) => object === `channel:${id}`).map(({ subject }) => subject)
}

const RIGHTS: Project['members'][number]['rights'] = ['read', 'write']

/** What a person wants of each new project. */
function setupFrom({ coordinator, threads, effort, alwaysPr }: z.output<typeof New>['defaults']) {
  const models = [
    { step: 'coordinator', model: coordinator, effort: effort.coordinator ?? undefined },
    { step: 'write', model: threads, effort: effort.threads ?? undefined },
  ] as const
  const text = 'Open a pull request for every change of code.'
  return {
    instructions: alwaysPr ? [{ title: 'Pull requests', text, position: 0 }] : [],
    triggers: [],
    environments: [],
    models: models.flatMap(({ model, ...rest }) => (model ? { ...rest, model } : [])),
  }
}
