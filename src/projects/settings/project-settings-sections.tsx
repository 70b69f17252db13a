import * as stylex from '@stylexjs/stylex'
import { type ReactNode, Suspense, useState } from 'react'
import { OptionSelect } from '#design/choices/option-select.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { DialogHeading, MwDialogBody } from '#design/overlays/dialog-parts.tsx'
import { Dialog } from '#design/overlays/dialog.tsx'
import { MwTabsList, MwTabsTab, Tabs } from '#design/tabs/tabs.tsx'
import { dimensionTokens } from '#design/tokens/tokens.stylex.ts'
import { MutedText } from '#design/type/text.tsx'
import { useFollowedItem } from '#src/agent/following/opened-items.ts'
import { useClock } from '#src/lib/time/clock.ts'
import { formatRelativeTime } from '#src/lib/time/format-time.ts'
import { type ProjectModels, ProjectModelSettings } from '#src/models/settings/project-model-settings.tsx'
import { textIn } from '#src/host/drafts/drafts.ts'
import type { EnvironmentSetting } from '../data/environment-setting.ts'
import { EnvironmentSettings } from '../environment/environment-settings.tsx'
import { newProjectWords, projectSettingsWords } from '../rows/project-words.ts'
import { type AdvancedSetting, AdvancedSettings } from './advanced-settings.tsx'
import { ProjectUsage } from './project-usage-view.tsx'
import { TextSettingEditor } from './text-setting-editor.tsx'

export type SettingsTab = 'general' | 'memory' | 'environment' | 'usage' | 'advanced'

type ProjectSettingsSectionsProps = {
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
  readonly tab?: SettingsTab
  /** Told of each change of the section. There is no usage without it. */
  readonly onTab?: (tab: SettingsTab) => void
  readonly projectId: string
  readonly canEdit: boolean
  readonly name: string
  readonly onSaveName?: (name: string) => Promise<void>
  /** Chooses the project's icon. */
  readonly icon?: ReactNode
  readonly goal?: string
  readonly onSaveGoal?: (goal: string) => Promise<void>
  readonly instructions: string
  /** `at` is in epoch milliseconds. */
  readonly instructionsBy?: { readonly name: string; readonly at: number }
  readonly onSaveInstructions: (text: string) => Promise<void>
  readonly memory: ReactNode
  readonly repositories: ReactNode
  readonly environment?: EnvironmentSetting
  readonly computer?: ReactNode
  readonly models?: ProjectModels
  /** What was used, once it is read. */
  readonly usage?: ReactNode
  readonly wallet?: ReactNode
  readonly advanced?: AdvancedSetting
}

/** The settings that a project's people and bots share. */
export function ProjectSettingsSections(props: ProjectSettingsSectionsProps) {
  const { open, onOpenChange, onTab, advanced } = props
  const [shown, setShown] = useState(props.tab ?? 'general')
  const sections = [
    { id: 'general', label: 'General', exists: true },
    { id: 'memory', label: projectSettingsWords.memory, exists: true },
    {
      id: 'environment',
      label: projectSettingsWords.environment,
      exists: props.environment !== undefined || Boolean(props.computer),
    },
    { id: 'usage', label: projectSettingsWords.usage, exists: onTab !== undefined },
    { id: 'advanced', label: projectSettingsWords.advanced, exists: advanced !== undefined },
  ] as const
  const existing = sections.filter(({ exists }) => exists)
  const choose = (chosen: unknown) => {
    const section = existing.find(({ id }) => id === chosen)
    if (!section || section.id === shown) return
    setShown(section.id)
    onTab?.(section.id)
  }
  useFollowedItem(`settings-section:${props.projectId}`, shown, choose)
  return (
    <Dialog open={open} onOpenChange={next => onOpenChange(next)} size="wide" data-follow-ignore="">
      <DialogHeading title={projectSettingsWords.title}>People and bots in this project share these.</DialogHeading>
      <div {...stylex.props(styles.narrow)}>
        <OptionSelect
          label="Settings section"
          options={existing.map(({ id, label }) => ({ value: id, label }))}
          value={shown}
          onChoose={choose}
        />
      </div>
      <div {...stylex.props(styles.wide)}>
        <Tabs value={shown} onValueChange={choose}>
          <MwTabsList aria-label="Settings section" fill followHover>
            {existing.map(({ id, label }) => (
              <MwTabsTab key={id} value={id}>
                {label}
              </MwTabsTab>
            ))}
          </MwTabsList>
        </Tabs>
      </div>
      {/* Each section begins at its top. Agents find in it what they call "Environment > Network access". */}
      <MwDialogBody
        key={shown}
        role="tabpanel"
        aria-label={sections.find(({ id }) => id === shown)?.label}
        {...stylex.props(styles.body)}
      >
        {/* What comes late leaves the dialog open. */}
        <Suspense>
          {shown === 'general' && <General {...props} />}
          {shown === 'memory' && <Memory {...props} />}
          {shown === 'environment' && <Environment {...props} />}
          {shown === 'usage' && (
            <>
              {props.usage ?? <ProjectUsage />}
              {props.wallet}
            </>
          )}
          {shown === 'advanced' && advanced && (
            <AdvancedSettings
              projectId={props.projectId}
              advanced={advanced}
              disabled={!props.canEdit}
              onClose={() => onOpenChange(false)}
            />
          )}
        </Suspense>
      </MwDialogBody>
    </Dialog>
  )
}

function General({
  projectId,
  name,
  onSaveName,
  icon,
  goal = '',
  onSaveGoal,
  models,
  canEdit,
}: ProjectSettingsSectionsProps) {
  return (
    <>
      <MwRow gap={3} align="end" wrap={false}>
        {icon && <div {...stylex.props(styles.icon)}>{icon}</div>}
        <MwStack grow>
          <TextSettingEditor
            id="project-name"
            place={textIn(projectId, `project-name:${projectId}`)}
            label="Name"
            maxLength={100}
            required
            value={name}
            disabled={!canEdit || !onSaveName}
            onSave={async text => onSaveName?.(text)}
          />
        </MwStack>
      </MwRow>
      {onSaveGoal && (
        <TextSettingEditor
          id="project-goal"
          place={textIn(projectId, `project-goal:${projectId}`)}
          label={newProjectWords.goalLabel}
          placeholder="What this project is for."
          maxLength={1000}
          value={goal}
          disabled={!canEdit}
          onSave={onSaveGoal}
        />
      )}
      {models && <ProjectModelSettings models={models} disabled={!canEdit} />}
    </>
  )
}

function Memory({
  projectId,
  instructions,
  instructionsBy,
  onSaveInstructions,
  memory,
  canEdit,
}: ProjectSettingsSectionsProps) {
  const changed = useClock(() =>
    instructionsBy
      ? `${projectSettingsWords.instructionsChangedBy} ${instructionsBy.name}, ${formatRelativeTime(instructionsBy.at)}. `
      : '',
  )
  return (
    <>
      <TextSettingEditor
        id="project-instructions"
        data-agent-confirm="Tells all threads here what to do"
        place={textIn(projectId, `project-instructions:${projectId}`)}
        label={projectSettingsWords.instructions}
        help={`${changed}Instructions and rules that every new thread reads and follows.`}
        placeholder="What this project is for, and how you’d like the work done."
        rows={6}
        maxLength={16_000}
        count
        value={instructions}
        disabled={!canEdit}
        onSave={onSaveInstructions}
      />
      {memory}
    </>
  )
}

const Environment = ({ projectId, repositories, environment, computer, canEdit }: ProjectSettingsSectionsProps) => (
  <>
    {repositories}
    {environment ? (
      <EnvironmentSettings projectId={projectId} env={environment} disabled={!canEdit} />
    ) : (
      <MutedText role="status">Loading environment…</MutedText>
    )}
    {computer}
  </>
)

const NARROW = '@media (max-width: 39.99rem)'

const styles = stylex.create({
  narrow: { display: { default: 'none', [NARROW]: 'block' } },
  wide: { display: { default: 'block', [NARROW]: 'none' } },
  // In line with the name's field, not with its label.
  icon: { alignItems: 'center', display: 'flex', height: dimensionTokens.heightMedium },
  // The same for each section, so that the tabs stay where they are.
  // Once they fill it, its rows would shrink to less than what is in them.
  body: { gridAutoRows: 'max-content', height: '36rem' },
})
