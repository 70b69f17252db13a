import type { ReactNode } from 'react'
import type { File as StoredFile } from '#modules/file/data.ts'
import type { Output } from '#modules/output/data.ts'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { EngineFiles } from './engine-files.tsx'
import { LibraryList } from './library-list.tsx'

const at = '2026-05-03T08:00:00.000Z'
const by = { createdBy: 'u1', createdAt: at, updatedBy: 'u1', updatedAt: at }
export const output: Output = {
  id: 'o1',
  projectId: 'p1',
  kind: 'doc',
  title: 'Release notes',
  size: 1200,
  version: 3,
  ...by,
}
const link: Output = { ...output, id: 'o2', kind: 'link', title: 'Tide tables', url: 'https://tide.example/x' }
export const file: StoredFile = {
  id: 'f1',
  placeId: 'p1',
  name: 'plan.txt',
  contentType: 'text/plain',
  size: 1500,
  state: 'ready',
  createdBy: 'u1',
  createdAt: at,
}

type Backend = ReturnType<typeof fakeBackend>

export const backendWith = (files: readonly StoredFile[], outputs: readonly Output[] = []): Backend =>
  fakeBackend({ 'file.list': () => files, 'output.list': () => outputs })

export const Files = ({ backend }: { readonly backend: Backend }) => (
  <FakeModules backend={backend}>
    <EngineFiles placeId="p1" canEdit />
  </FakeModules>
)

export const Library = ({ backend }: { readonly backend: Backend }) => (
  <FakeModules backend={backend}>
    <LibraryList projectId="p1" canEdit whoIs={() => undefined}>
      <EngineFiles placeId="p1" canEdit />
    </LibraryList>
  </FakeModules>
)

export const examples: Readonly<Record<string, ReactNode>> = {
  library: <Library backend={backendWith([], [output, link])} />,
  'empty library': <Library backend={backendWith([])} />,
  files: <Files backend={backendWith([file, { ...file, id: 'f2', name: 'tide.bin', contentType: 'a/b' }])} />,
  'no files': <Files backend={backendWith([])} />,
}
