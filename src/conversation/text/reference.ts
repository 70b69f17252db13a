import type { IconName } from '#design/icons/icon.tsx'

/** What a message can point to, with the sign before its name and the icon of those that have none of their own. */
export const referenceKinds = {
  person: { sigil: '@', noun: 'person', icon: 'person' },
  bot: { sigil: '@', noun: 'bot', icon: 'bot' },
  channel: { sigil: '#', noun: 'channel', icon: 'hash' },
  chat: { sigil: '', noun: 'chat', icon: 'message' },
  thread: { sigil: '', noun: 'thread', icon: 'thread' },
  card: { sigil: '', noun: 'card', icon: 'kanban' },
  project: { sigil: '', noun: 'project', icon: 'kanban' },
  tag: { sigil: '#', noun: 'tag', icon: 'tag' },
  file: { sigil: '', noun: 'file', icon: 'file' },
  code: { sigil: '', noun: 'code', icon: 'fileCode' },
  app: { sigil: '', noun: 'app', icon: 'app' },
} as const satisfies Record<string, { sigil: '' | '@' | '#'; noun: string; icon: IconName }>

type ReferenceKind = keyof typeof referenceKinds

/** A person, channel, card or other thing that a message points to. */
export type Reference = {
  readonly kind: ReferenceKind
  readonly id: string
  /** What to show when nothing better is known, without the kind's sign. */
  readonly label: string
}

export const isReferenceKind = (kind: string): kind is ReferenceKind => Object.hasOwn(referenceKinds, kind)
