import { Button } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { ActionRow } from './action-row.tsx'
import { AppOrWebLink } from './app-or-web-link.tsx'
import { CollapsibleSection } from './collapsible-section.tsx'
import { ConfirmAction } from './confirm-action.tsx'
import { SearchField } from './search-field.tsx'
import {
  SectionCard,
  SectionCardBody,
  SectionCardHeader,
  SectionCardIcon,
  SectionCardLine,
  SectionCardPanel,
  SectionCardTitle,
} from './section-card.tsx'
import { ProjectThreadItem } from './thread-item.tsx'
import { ViewToggle } from './view-toggle.tsx'
import { type EngineThread, type ThreadPull, toWorkRows } from './work-rows.ts'

const now = Date.now()
const nothing = () => {}
const actions = ['Open', 'Rename', 'Delete'].map(label => ({ label, onSelect: nothing }))

const pull = (number: number, title: string, more: Partial<ThreadPull> = {}): ThreadPull => ({
  number,
  title,
  repository: 'owner/web',
  url: `https://github.com/owner/web/pull/${number}`,
  state: 'open',
  word: 'Checks running',
  ...more,
})
const thread = (title: string, minutes: number, more: Partial<EngineThread> = {}): EngineThread => ({
  id: title,
  title,
  url: 'https://example.com',
  updatedAt: now - minutes * 60_000,
  state: 'working',
  ...more,
})
const rows = toWorkRows([
  thread('Keep what was written while offline', 1, { pulls: [pull(12, 'Store writes until they are sent')] }),
  thread('Let people leave a project', 9, { state: 'ready', card: 'Members' }),
  thread('Choose the storage', 40, { state: 'waiting' }),
  thread('Move the settings', 70, { state: 'failed' }),
  thread('Sort the list by date', 90, {
    pulls: [
      pull(14, 'Sort by date', { word: 'Approved', approved: true }),
      pull(8, 'Answer with dates', { repository: 'owner/api', state: 'merged', word: 'Merged' }),
      pull(3, 'A first try', { state: 'closed', word: 'Closed' }),
    ],
  }),
  thread('Rename the settings of the window so that people understand at once what each of them does', 600, {
    back: 'Set aside',
  }),
  thread('Read them once', 6_000, { state: 'done', idle: 'Resolved after a week with nothing new' }),
])

export const examples = {
  threads: (
    <MwStack>
      {rows.map(row => (
        <ProjectThreadItem key={row.id} thread={row} onOpen={nothing} actions={actions} />
      ))}
    </MwStack>
  ),
  'threads with a link': rows
    .slice(0, 2)
    .map(row => (
      <ProjectThreadItem key={row.id} thread={row} link={<AppOrWebLink href={row.chat.url}>Open</AppOrWebLink>} />
    )),
  sections: (
    <MwStack gap={4}>
      <CollapsibleSection label="Working" count={2}>
        <ActionRow title="No environment" description="A thread needs one to write and run code." />
      </CollapsibleSection>
      <CollapsibleSection
        label="Repositories"
        icon="repository"
        count={1}
        band
        action={<Button size="small">Add</Button>}
      >
        <ActionRow title="owner/web" description="Linked" active action={<Button size="small">Unlink</Button>} />
      </CollapsibleSection>
      <CollapsibleSection label="Resolved" count={12} defaultOpen={false} />
    </MwStack>
  ),
  'section cards': (
    <MwStack gap={4}>
      <SectionCard defaultOpen>
        <SectionCardHeader>
          <SectionCardIcon>
            <MwIcon name="repository" />
          </SectionCardIcon>
          <SectionCardTitle count={0}>Repositories</SectionCardTitle>
          <SectionCardLine>Where threads write their code.</SectionCardLine>
        </SectionCardHeader>
        <SectionCardBody>
          <SectionCardPanel>None is linked yet.</SectionCardPanel>
        </SectionCardBody>
      </SectionCard>
      <SectionCard aria-label="Other things">
        <SectionCardHeader>
          <SectionCardTitle>More</SectionCardTitle>
        </SectionCardHeader>
        <SectionCardBody>It is folded.</SectionCardBody>
      </SectionCard>
    </MwStack>
  ),
  'asks first': (
    <ConfirmAction
      label="Remove"
      title="Remove “owner/web”?"
      description="Its threads keep their work."
      action="Remove it"
      triggerVariant="ghost"
      onConfirm={nothing}
    />
  ),
  'a view': (
    <MwStack>
      <ViewToggle
        label="View"
        value="board"
        options={[
          { value: 'board', label: 'Board', icon: 'kanban' },
          { value: 'list', label: 'List', icon: 'list' },
        ]}
        onChange={nothing}
      />
      <ViewToggle
        label="Order"
        value="new"
        options={[
          { value: 'new', label: 'Newest' },
          { value: 'old', label: 'Oldest' },
        ]}
        onChange={nothing}
      />
    </MwStack>
  ),
  search: <SearchField label="Search threads" value="offline" onChange={nothing} />,
}
