import { useState } from 'react'
import { MwRow } from '#design/layout/stacks.tsx'
import { ProjectHeader } from './project-header.tsx'
import { ProjectPanelToggle } from './project-panel-toggle.tsx'
import { ProjectSplit } from './project-split.tsx'
import type { AddableView, ProjectView } from './project-views.ts'

const nothing = () => {}
const contents = { board: true, infrastructure: false, pullRequests: false, outputs: true }

function Header({ focused }: { readonly focused?: boolean }) {
  const [value, setValue] = useState<ProjectView>('overview')
  const [added, setAdded] = useState<readonly AddableView[]>([])
  return (
    <ProjectHeader
      value={value}
      onChange={setValue}
      contents={contents}
      added={added}
      onAdd={view => setAdded([...added, view])}
      waiting={2}
      focused={focused}
      onFocusedChange={nothing}
      onClose={nothing}
    />
  )
}

export const examples = {
  header: Header,
  'header of a focused project': <Header focused />,
  split: (
    <div style={{ display: 'flex', height: 120 }}>
      <ProjectSplit chat="The chat" work="The project" />
    </div>
  ),
  'what shows the project': (
    <MwRow>
      <ProjectPanelToggle open onOpenChange={nothing} waiting={2} />
      <ProjectPanelToggle open={false} onOpenChange={nothing} />
    </MwRow>
  ),
}
