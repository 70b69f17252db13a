import { recordsSpec } from '#core/records-spec.ts'
import { shownAtOnce } from '../shown-at-once.ts'
import { card } from './contract.ts'
import type { Card } from './data.ts'
import { unsentCard, unsentComment } from './unsent.ts'

const changes = shownAtOnce<'Card', Card>('Card')

const movesTo = (state: Card['state']) =>
  changes<{ readonly id: string; readonly order?: number | undefined }>((draft, { order }) => {
    draft.state = state
    if (order !== undefined) draft.order = order
  })

const answersCard = { answers: 'Card' } as const

export const cardRecords = recordsSpec(card, {
  records: {
    Card: {
      key: 'id',
      version: 'updatedAt',
      reads: { get: { projectId: 'projectId', id: 'id' }, list: { projectId: 'projectId' } },
      upserts: ['created', 'updated', 'moved'],
      removes: ['removed'],
    },
    Comment: {
      key: 'id',
      version: 'updatedAt',
      reads: { comments: { projectId: 'projectId', id: 'cardId' } },
      upserts: ['commented', 'commentEdited'],
      removes: ['commentRemoved'],
    },
    Change: {
      key: 'id',
      version: 'at',
      reads: { history: { projectId: 'projectId', id: 'cardId' } },
      upserts: ['recorded'],
    },
    SyncConfig: {
      key: 'projectId',
      version: 'updatedAt',
      reads: { getSync: { projectId: 'projectId' } },
      upserts: ['syncConfigured'],
    },
  },
  commands: {
    create: { answers: 'Card', optimistic: (input, { Card }) => Card?.insert(unsentCard(input)) },
    rename: changes((draft, { title }) => void (draft.title = title)),
    update: changes((draft, { title, body, intent }) => {
      if (title !== undefined) draft.title = title
      if (body !== undefined) draft.body = body
      if (intent !== undefined) draft.intent = intent
    }),
    propose: answersCard,
    agree: answersCard,
    decline: answersCard,
    addThread: answersCard,
    removeThread: answersCard,
    claim: answersCard,
    setOwner: changes((draft, { owner }) => void (draft.owner = owner)),
    setTags: changes((draft, { tags }) => void (draft.tags = [...tags])),
    setPriority: changes((draft, { priority }) => void (draft.priority = priority)),
    setDueDate: changes((draft, { dueAt }) => void (draft.dueAt = dueAt)),
    setParent: changes((draft, { parentId }) => void (draft.parentId = parentId)),
    addBlocker: answersCard,
    removeBlocker: changes((draft, { blockerId }) => {
      draft.blockedByIds = draft.blockedByIds.filter(id => id !== blockerId)
    }),
    attach: answersCard,
    detach: changes((draft, { kind, attachmentId }) => {
      draft.attachments = draft.attachments.filter(file => file.kind !== kind || file.id !== attachmentId)
    }),
    place: changes((draft, { order }) => void (draft.order = order)),
    begin: movesTo('inProgress'),
    block: movesTo('blocked'),
    finish: movesTo('done'),
    reopen: movesTo('open'),
    remove: { removes: 'Card', optimistic: ({ id }, { Card }) => Card?.delete(id) },
    comment: {
      answers: 'Comment',
      optimistic: ({ projectId, id, text }, { Comment }) =>
        Comment?.insert(unsentComment({ projectId, cardId: id, text })),
    },
    editComment: {
      answers: 'Comment',
      optimistic: ({ commentId, text }, { Comment }) => Comment?.update(commentId, row => void (row.text = text)),
    },
    removeComment: { removes: 'Comment', optimistic: ({ commentId }, { Comment }) => Comment?.delete(commentId) },
    configureSync: { answers: 'SyncConfig', direct: true },
    importExternal: {},
    listLinearTeams: { direct: true },
    unlinkExternal: answersCard,
  },
  views: {
    getSync: { events: ['syncConfigured'], commands: ['configureSync', 'importExternal'] },
    list: {
      events: ['created', 'updated', 'moved', 'removed'],
      commands: [
        'create',
        'rename',
        'update',
        'propose',
        'agree',
        'decline',
        'addThread',
        'removeThread',
        'setOwner',
        'setTags',
        'setPriority',
        'setDueDate',
        'setParent',
        'addBlocker',
        'removeBlocker',
        'attach',
        'detach',
        'remove',
        'claim',
        'place',
        'begin',
        'block',
        'finish',
        'reopen',
        'importExternal',
        'unlinkExternal',
      ],
    },
  },
})
