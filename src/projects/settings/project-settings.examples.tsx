import type { ReactNode } from 'react'
import { noEnvironment } from '../data/environment-form.ts'
import type { AdvancedSetting } from './advanced-settings.tsx'
import { ProjectSettingsSections, type SettingsTab } from './project-settings-sections.tsx'
import { ProjectUsage } from './project-usage-view.tsx'

const done = async () => {}
const nothing = () => {}

const advanced: AdvancedSetting = {
  projectName: 'Offline release',
  paused: false,
  hasTasks: true,
  onPause: done,
  onRestart: done,
  onSaveTemplate: done,
  onClone: done,
  onExport: done,
  archive: { archived: false, onArchive: done },
  onDelete: nothing,
}

const usage = {
  tokens: 15_200,
  since: Date.parse('2026-05-03T08:00:00.000Z'),
  threads: [{ id: 't1', name: 'Send photos once', tokens: 15_200, turns: 1 }],
  models: [
    { id: 'default', tokens: 10_000, turns: 3 },
    { id: 'maker/breeze', tokens: 5200, turns: 1200 },
  ],
}

type SettingsProps = {
  readonly tab?: SettingsTab
  readonly canEdit?: boolean
  readonly onOpenChange?: (open: boolean) => void
  readonly onSaveName?: (name: string) => Promise<void>
  readonly memory?: ReactNode
  readonly own?: Partial<AdvancedSetting>
}

export const Settings = (props: SettingsProps) => {
  const { tab, canEdit = true, onOpenChange = nothing, onSaveName = done, memory = null, own } = props
  return (
    <ProjectSettingsSections
      projectId="p1"
      open
      onOpenChange={onOpenChange}
      tab={tab}
      onTab={nothing}
      canEdit={canEdit}
      name="Offline release"
      onSaveName={onSaveName}
      goal="Finds are kept without signal."
      onSaveGoal={done}
      instructions="Write tests first."
      instructionsBy={{ name: 'Mara', at: Date.parse('2026-05-03T08:00:00.000Z') }}
      onSaveInstructions={done}
      memory={memory}
      repositories={null}
      environment={{
        value: noEnvironment,
        onSave: done,
        secrets: [],
        onAddSecret: done,
        onRemoveSecret: done,
      }}
      usage={<ProjectUsage usage={usage} />}
      advanced={{ ...advanced, ...own }}
    />
  )
}

export const examples = {}
export const coveringExamples: Readonly<Record<string, ReactNode>> = {
  general: <Settings />,
  memory: <Settings tab="memory" />,
  environment: <Settings tab="environment" />,
  usage: <Settings tab="usage" />,
  advanced: <Settings tab="advanced" />,
}
