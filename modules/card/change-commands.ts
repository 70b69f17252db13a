import type { CommandSpec } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { id } from '../fields.ts'
import { offeredAs } from '../offered.ts'
import { ByCard, example, notFound, onCard } from './command-parts.ts'
import * as data from './data.ts'

const { AttachmentKind, Card, CardAttachment, CardOwner, CardPriority } = data

const change = (did: string, doing: string) =>
  ({
    ...offeredAs(did, doing),
    effect: 'write',
    output: Card,
    errors: notFound,
    capability: 'card.write',
    emits: ['updated', 'recorded'],
  }) as const

const noProposal = { ...notFound, NO_PROPOSAL: { status: 409, message: 'No change is waiting on this card' } }
const OneThread = onCard({ threadId: id })
const OneBlocker = onCard({ blockerId: id })

/** What changes a card and leaves it in its column. */
export const changeCommands = {
  rename: {
    ...change('Renamed a card', 'Renaming a card'),
    description: 'Give a card a new title.',
    consequence: null,
    input: onCard({ title: data.title }),
    example: { ...example, title: 'Photos arrive once' },
  },
  update: {
    ...change('Changed a card', 'Changing a card'),
    description: 'Change a card’s title, body or intent. A field left out stays as it is.',
    consequence: null,
    input: onCard({ title: data.title.optional(), body: data.body.optional(), intent: data.intent.optional() }),
    example: { ...example, intent: 'Nobody sees a photo twice' },
  },
  propose: {
    ...change('Proposed a change to a card', 'Proposing a change to a card'),
    description: 'Propose a new body or intent. It lands only when a person agrees.',
    consequence: null,
    input: onCard({ body: data.body.optional(), intent: data.intent.optional(), note: data.note.optional() }),
    example: { ...example, intent: 'Nobody sees a photo twice', note: 'The cause is found' },
  },
  agree: {
    ...change('Applied a change', 'Applying a change'),
    description: 'Apply the change that waits on a card.',
    consequence: null,
    input: ByCard,
    errors: noProposal,
    example,
  },
  decline: {
    ...change('Turned down a change', 'Turning down a change'),
    description: 'Drop the change that waits on a card, and leave the card otherwise as it is.',
    consequence: 'Discards the proposed change',
    input: ByCard,
    errors: noProposal,
    example,
  },
  addThread: {
    ...change('Put a thread on a card', 'Putting a thread on a card'),
    description: 'Put a thread on a card, which takes any number. One that is on it already stays where it is.',
    consequence: null,
    input: OneThread,
    example: { ...example, threadId: 'th-1' },
  },
  removeThread: {
    ...change('Took a thread off a card', 'Taking a thread off a card'),
    description: 'Take one thread off a card. The others stay.',
    consequence: null,
    input: OneThread,
    example: { ...example, threadId: 'th-1' },
  },
  claim: {
    ...change('Took a card', 'Taking a card'),
    description: 'A thread puts itself on a card. Others may be on it already.',
    consequence: null,
    input: OneThread,
    example: { ...example, threadId: 'th-1' },
  },
  setOwner: {
    ...change('Set a card’s owner', 'Setting a card’s owner'),
    description: 'Set a card’s owner, or take the owner off by naming none.',
    consequence: null,
    input: onCard({ owner: CardOwner.optional() }),
    example: { ...example, owner: { kind: 'person', id: 'a-1' } },
  },
  setTags: {
    ...change('Set a card’s tags', 'Setting a card’s tags'),
    description: 'Replace a card’s tags.',
    consequence: null,
    input: onCard({ tags: data.tags }),
    example: { ...example, tags: ['sync'] },
  },
  setPriority: {
    ...change('Set a card’s priority', 'Setting a card’s priority'),
    description: 'Set a card’s priority.',
    consequence: null,
    input: onCard({ priority: CardPriority }),
    example: { ...example, priority: 'high' },
  },
  setDueDate: {
    ...change('Set a card’s due date', 'Setting a card’s due date'),
    description: 'Set a card’s due date, or clear it by naming none.',
    consequence: null,
    input: onCard({ dueAt: data.dueAt.optional() }),
    example: { ...example, dueAt: '2026-12-15' },
  },
  setParent: {
    ...change('Set a card’s parent', 'Setting a card’s parent'),
    description: 'Set the issue a card is part of, or clear it by naming none.',
    consequence: null,
    input: onCard({ parentId: id.optional() }),
    errors: {
      ...notFound,
      PARENT_NOT_FOUND: { status: 404, message: 'No parent card with this id in this project' },
      SELF_LINK: { status: 400, message: 'A card cannot be its own parent' },
      CYCLE_DETECTED: { status: 409, message: 'That parent would create a cycle' },
    },
    example: { ...example, parentId: 'card-2' },
  },
  addBlocker: {
    ...change('Added a blocker to a card', 'Adding a blocker to a card'),
    description: 'Mark another card of the project as blocking this one.',
    consequence: null,
    input: OneBlocker,
    errors: {
      ...notFound,
      BLOCKER_NOT_FOUND: { status: 404, message: 'No blocker card with this id in this project' },
      SELF_LINK: { status: 400, message: 'A card cannot block itself' },
      CYCLE_DETECTED: { status: 409, message: 'That blocker would create a cycle' },
    },
    example: { ...example, blockerId: 'card-2' },
  },
  removeBlocker: {
    ...change('Removed a blocker from a card', 'Removing a blocker from a card'),
    description: 'Take a blocking card off.',
    consequence: null,
    input: OneBlocker,
    example: { ...example, blockerId: 'card-2' },
  },
  attach: {
    ...change('Attached a file to a card', 'Attaching a file to a card'),
    description: 'Link a file or an output to a card.',
    consequence: null,
    input: onCard({ attachment: CardAttachment }),
    example: { ...example, attachment: { kind: 'file', id: 'file-1', name: 'log.txt' } },
  },
  detach: {
    ...change('Detached a file from a card', 'Detaching a file from a card'),
    description: 'Take a file or an output off a card.',
    consequence: null,
    input: onCard({ kind: AttachmentKind, attachmentId: id }),
    example: { ...example, kind: 'file', attachmentId: 'file-1' },
  },
  place: {
    ...change('Moved a card in its column', 'Moving a card in its column'),
    description: 'Put a card at a place in its column: the lower the order, the higher it sits.',
    consequence: null,
    input: onCard({ order: z.number() }),
    emits: ['updated'],
    example: { ...example, order: 1.5 },
  },
} as const satisfies Record<string, CommandSpec>
