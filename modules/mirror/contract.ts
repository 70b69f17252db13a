import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { Erased, id } from '../fields.ts'
import { offeredAs, offeredFreely, offeredOnApproval } from '../offered.ts'
import { branchCommands } from './branch-commands.ts'
import { ByMirror, ByPlace, changing, example, notFound } from './command-parts.ts'
import { Branch, Mirror, Pause } from './data.ts'
import { moveCommands, states } from './move-commands.ts'

const reading = { ...offeredFreely, effect: 'read', capability: 'mirror.read', example } as const
const topic = 'places:{placeId}:mirror'

export const mirror = defineContract({
  name: 'mirror',
  description: 'A project’s own code and an outside repository, kept in step branch by branch.',
  data: { Mirror, Branch, Pause },
  states,
  requestIds: { keepHours: 24 },
  commands: {
    link: {
      ...offeredAs('Linked a mirror', 'Linking a mirror'),
      ...changing,
      description: 'Pair a project’s own code with a repository. The first `sync` copies.',
      consequence: 'Shares this project’s code with that repository',
      input: ByPlace.extend({ ours: id, theirs: id }),
      errors: { ALREADY_LINKED: { status: 409, message: 'This project already has a mirror' } },
      emits: ['linked'],
      example: { ...example, ours: 'artifacts:project-1', theirs: 'github:acme/app#s-1' },
    },
    sync: {
      ...offeredAs('Brought a mirror in step', 'Bringing a mirror in step'),
      ...changing,
      description:
        'Copy each branch from the side that moved to the other, never by force. A branch that both sides moved is paused.',
      consequence: null,
      input: ByMirror,
      errors: notFound,
      emits: ['synced'],
      example,
    },
    ...moveCommands,
    hasCode: {
      ...reading,
      description: 'Tell whether a repository has a branch yet. It needs no mirror.',
      input: ByPlace.extend({ repository: id }),
      output: z.object({ hasCode: z.boolean() }),
      errors: { HOST_REFUSED: { status: 502, message: 'The repository couldn’t be read' } },
      example: { ...example, repository: 'github:acme/app#s-1' },
    },
    ...branchCommands,
    get: {
      ...reading,
      description: 'Show a project’s mirror, or null when it was never linked.',
      input: ByPlace,
      output: Mirror.nullable(),
      errors: {},
    },
    listForPlace: {
      ...reading,
      description: 'List every mirror linked for a project.',
      input: ByPlace,
      output: z.array(Mirror),
      errors: {},
    },
    remove: {
      ...offeredOnApproval('Removed a project’s mirror', 'Removing a project’s mirror'),
      ...changing,
      description: 'Remove a project’s mirror, or all of them when no id is given. It touches neither repository.',
      consequence: 'Ends the link to this repository',
      effect: 'destructive',
      input: ByMirror,
      output: Erased,
      errors: {},
      emits: ['removed'],
      example,
    },
  },
  events: {
    linked: { description: 'A mirror was linked.', topic, payload: Mirror },
    synced: { description: 'A step ran. The payload is the mirror after it.', topic, payload: Mirror },
    moved: {
      description: 'A mirror was paused, resumed or unlinked. The payload is the mirror after that.',
      topic,
      payload: Mirror.extend({ from: Mirror.shape.state }),
    },
    removed: {
      description: 'A project’s mirror was removed.',
      topic,
      payload: z.object({ placeId: z.string(), id: z.string().optional() }),
    },
  },
})
