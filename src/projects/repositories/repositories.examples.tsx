import type { ReactNode } from 'react'
import { Button } from '#design/button/button.tsx'
import { ChangeRepository } from './change-repository.tsx'
import { MirrorOverwrite } from './mirror-overwrite.tsx'
import { ProjectRepositories } from './project-repositories.tsx'
import type { MirrorView } from './use-mirror-status.tsx'

const nothing = async () => {}
const list = {
  canEdit: true,
  canManage: true,
  others: [],
  ownCode: false,
  onChoose: () => {},
  onAdd: () => {},
  onRemove: nothing,
  onPrimary: nothing,
}
const paused: MirrorView = {
  state: 'paused',
  line: 'Stays in step with GitHub. 1 branch is paused.',
  rows: [
    {
      id: 'release',
      mark: 'paused',
      text: 'release is paused. Both sides changed it.',
      actions: (
        <Button variant="outline" size="small">
          Bring GitHub’s changes in
        </Button>
      ),
    },
  ],
  unlink: 'Copying stops.',
}

export const examples: Readonly<Record<string, ReactNode>> = {
  linked: <ProjectRepositories {...list} linked="tidepool/app" others={['tidepool/charts']} ownCode />,
  'in step': <ProjectRepositories {...list} linked="tidepool/app" mirror={paused} ownCode />,
  linking: <ProjectRepositories {...list} linking="tidepool/app" />,
  'own code': <ProjectRepositories {...list} ownCode />,
  'no code, for a reader': <ProjectRepositories {...list} canEdit={false} canManage={false} />,
}

const titles = ['Name the ports', 'Draw the tide', 'Sort photos', 'Read the key', 'Turn it', 'Test it', 'One', 'Two']
export const coveringExamples = {
  overwrite: (
    <MirrorOverwrite branch="main" tip="abc" count={8} titles={titles} onOverwrite={nothing} onClose={() => {}} />
  ),
  change: <ChangeRepository from="tidepool/app" to="tidepool/web" onChange={nothing} onClose={() => {}} />,
}
