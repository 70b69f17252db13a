import '#design/sheets.css'
import type { ReactNode } from 'react'
import { expect, test } from 'vitest'
import type { ActStep } from '#src/agent/act/act-input.ts'
import { waitForFrames } from '#src/agent/finding/agent-page.ts'
import { createAgent } from '#src/agent/tools/create-agent.ts'
import { coveringExamples as forum } from '#src/channels/forum/forum.examples.tsx'
import { coveringExamples as connectors } from '#src/connectors/connectors.examples.tsx'
import { ApprovalCard } from '#src/conversation/bot-reply/approval-card.tsx'
import { examples as messages } from '#src/conversation/message-parts/message-parts.examples.tsx'
import { examples as polls } from '#src/conversation/message-parts/poll-card.examples.tsx'
import { coveringExamples as forms } from '#src/forms/dialogs.examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { coveringExamples as people } from '#src/people/picker/picker.examples.tsx'
import { coveringExamples as finder } from '#src/places/finder/finder.examples.tsx'
import { coveringExamples as cards } from '#src/projects/card/card.examples.tsx'
import { examples as environments } from '#src/projects/environment/environment.examples.tsx'
import { examples as pulls } from '#src/projects/pull-requests/pull-requests.examples.tsx'
import { coveringExamples as repositories } from '#src/projects/repository-picker/repository-picker.examples.tsx'
import { coveringExamples as dialogs } from './dialogs/app-dialogs.examples.tsx'

const press = (ref: string): ActStep => ({ ref, action: 'press' })
const write = (ref: string, text: string): ActStep => ({ ref, action: 'setValue', args: [text] })
const run = (ref: string, item: string): ActStep => ({ ref, action: 'run', args: [item] })
const Adding = connectors.adding
const card = cards['for who may edit']
const approval = <ApprovalCard bot="Scout" what="deploy" status="pending" onDecide={async () => {}} />

/** What an agent does on a screen, the last of which needs the person. */
const deeds: Readonly<Record<string, readonly [ReactNode, ...ActStep[]]>> = {
  'opens a channel to others': [dialogs['who sees a channel'], press('Save')],
  'makes an invite': [dialogs['an invite'], press('Create invite link')],
  'posts in a forum': [forum['a new post'], write('Title', 'Lamps'), write('Message', 'Two are out.'), press('Post')],
  'gives threads a secret': [environments.limited, press('Add secret'), press('Add')],
  'adds a connector': [
    <Adding key="adding" />,
    press('Add a custom one'),
    write('Name', 'Tides'),
    write('Remote MCP server link', 'https://tides.example.com/mcp'),
    press('Add'),
  ],
  'comments on a card': [card, write('Comment', 'Found it.'), press('Comment')],
  'turns a change down': [card, press('Not now')],
  'changes a message': [messages.editing, write('Edit message', 'Gone.')],
  'forwards a message': [finder['forward to'], run('Forward to', 'Scout')],
  votes: [polls['before a vote'], press('Not at all')],
  'reports somebody': [forms.report, write('Reason', 'Spam'), press('Send report')],
  'adds people': [people.people, run('Add people', 'Ana Kos'), press('Add 1 person')],
  'lets a bot go on': [approval, press('Approve: deploy')],
  'stops a bot': [approval, press('Deny: deploy')],
  merges: [pulls['of a project'], press('Merge')],
  'links a repository': [repositories.picker, press('tide/app'), press('Link')],
}

test.each(Object.entries(deeds))('an agent without anybody to ask never %s', async (_, [screen, ...steps]) => {
  render(screen)
  await waitForFrames()
  const { error } = await createAgent().act({ steps })
  expect(error).toMatchObject({
    step: steps.length - 1,
    message: expect.stringMatching(/^Needs a person: /),
  })
})
