import { MwStack } from '#design/layout/stacks.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import { EngineFiles } from './engine-files.tsx'
import { LibraryList } from './library-list.tsx'

type ProjectOutputsPaneProps = {
  readonly projectId: string
  readonly canEdit: boolean
  readonly viewerId?: string
  readonly viewerName?: string
  readonly whoIs: (id: string) => string | undefined
}

/** What a project has made, and the files it was given. */
export function ProjectOutputsPane({ projectId, canEdit, viewerId, viewerName, whoIs }: ProjectOutputsPaneProps) {
  const viewer = viewerId ? { id: viewerId, name: viewerName ?? viewerId } : undefined
  return (
    <LibraryList projectId={projectId} canEdit={canEdit} viewer={viewer} whoIs={whoIs}>
      <MwStack gap={4}>
        <MwHeading level="h3">Uploaded files</MwHeading>
        <EngineFiles placeId={projectId} canEdit={canEdit} />
      </MwStack>
    </LibraryList>
  )
}
