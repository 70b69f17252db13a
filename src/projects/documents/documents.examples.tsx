import { type ReactNode, useState } from 'react'
import type { Output } from '#modules/output/data.ts'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { LibraryDocScreen } from './library-doc-screen.tsx'
import { LiveDocStatusBar } from './live-doc-status-bar.tsx'
import { NewDocumentDialog } from './new-document-dialog.tsx'

const at = '2026-05-03T08:00:00.000Z'
const by = { createdBy: 'u1', createdAt: at, updatedBy: 'u1', updatedAt: at }
export const page: Output = { id: 'o1', projectId: 'p1', kind: 'page', title: 'Tides', size: 12, version: 2, ...by }
const revision = { title: 'Tides', editedBy: 'u1', createdAt: at, size: 12 }

export const backendWith = (content: string) =>
  fakeBackend({
    'output.list': () => [page],
    'output.read': ({ version = 2 }) => ({
      ...page,
      contentType: 'text/html',
      editedBy: 'u1',
      version,
      content: version === 1 ? '<p>Low</p>' : content,
    }),
    'output.revisions': () => [
      { ...revision, version: 2, sessionId: 'thread:t1' },
      { ...revision, version: 1 },
    ],
  })

type ScreenProps = { readonly backend?: ReturnType<typeof backendWith>; readonly record?: Output }

export const PageScreen = ({ backend = backendWith('<h1>High</h1>'), record = page }: ScreenProps) => (
  <FakeModules backend={backend}>
    <LibraryDocScreen
      record={record}
      canEdit
      viewer={{ id: 'u1', name: 'Mara' }}
      now={new Date('2026-05-03T09:00:00.000Z')}
      whoIs={() => 'Mara'}
      onBack={() => {}}
      onOpenExternal={() => {}}
    />
  </FakeModules>
)

const people = [
  { clientId: 1, name: 'Mara', kind: 'person', color: '#0b6bcb', isSelf: true },
  { clientId: 2, name: 'Scout', kind: 'agent', color: '#1f7a1f', isSelf: false },
]

export const examples: Readonly<Record<string, ReactNode>> = {
  'a page': <PageScreen />,
  'who is here': <LiveDocStatusBar status="synced" editable collaborators={people} saveNote="Saved" />,
  'read only, offline': <LiveDocStatusBar status="offline" editable={false} collaborators={people} />,
}

export function NewDocument({ backend }: Required<Pick<ScreenProps, 'backend'>>) {
  const [isOpen, setOpen] = useState(true)
  return (
    <FakeModules backend={backend}>
      <NewDocumentDialog projectId="p1" open={isOpen} onOpenChange={setOpen} onCreated={() => {}} />
    </FakeModules>
  )
}
export const coveringExamples = { 'new document': <NewDocument backend={backendWith('')} /> }
