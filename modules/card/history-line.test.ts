import { expect, test } from 'vitest'
import type { Change } from './data.ts'
import { historyLine } from './history-line.ts'

const lookups = {
  whoIs: (id: string) => (id === 'a-1' ? 'Ann' : undefined),
  threadTitle: (id: string) => (id === 'th-1' ? 'Fix sync' : undefined),
}

type Line = Partial<Change> & Pick<Change, 'kind'>
const lineOf = (line: Line) =>
  historyLine({ id: '1', cardId: 'c', projectId: 'p', by: 'a-1', at: '2026-11-27T12:05:00Z', ...line }, lookups)

test.each<[Line, string, string?]>([
  [{ kind: 'moved', detail: 'inProgress' }, 'Ann moved it to In progress'],
  [{ kind: 'moved', detail: 'done', via: 'thread:th-1' }, 'Fix sync moved it to Done'],
  [{ kind: 'made', via: 'thread:th-2' }, 'A thread made the card'],
  [{ kind: 'made', via: 'coordinator:p' }, 'The project made the card'],
  [{ kind: 'made', by: 'a-2', via: ':th-1' }, 'Someone made the card'],
  [{ kind: 'threadRemoved', detail: 'th-1' }, 'Ann took “Fix sync” off the card'],
  [{ kind: 'claimed', detail: 'th-2' }, 'Ann put “a thread” on the card'],
  [{ kind: 'prioritySet', detail: 'none' }, 'Ann set priority to No priority'],
  [{ kind: 'dueDateSet', detail: '2026-12-15' }, 'Ann set the due date to Dec 15'],
  [{ kind: 'dueDateSet', detail: '' }, 'Ann cleared the due date'],
  [{ kind: 'parentSet' }, 'Ann cleared the parent issue'],
  [{ kind: 'tagged', detail: '' }, 'Ann set the tags', 'No tags'],
  [{ kind: 'merged', detail: '#12 Keep keys' }, 'Ann merged a pull request', '#12 Keep keys'],
  [{ kind: 'changed' }, 'Ann changed it'],
])('%j', (line, title, detail) => expect(lineOf(line)).toEqual({ title, detail }))
