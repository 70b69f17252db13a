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
export const ProjectOutputsPane = ({ projectId, canEdit }: ProjectOutputsPaneProps) => (
  <MwStack gap="section">
    <MwStack gap={4}>
      <MwHeading level="h3">Outputs</MwHeading>
      <LibraryList projectId={projectId} />
    </MwStack>
    <MwStack gap={4}>
      <MwHeading level="h3">Uploaded files</MwHeading>
      <EngineFiles placeId={projectId} canEdit={canEdit} />
    </MwStack>
  </MwStack>
)
