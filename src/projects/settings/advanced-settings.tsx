import { useRef, useState } from 'react'
import { Button, type ButtonProps, OutlineButton } from '#design/button/button.tsx'
import {
  MwSettingRowControl,
  MwSettingRowDescription,
  MwSettingRowLabel,
  SettingRow,
} from '#design/fields/setting-row.tsx'
import { Separator } from '#design/layout/separator.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { toastFailure } from '#src/backend/failure-message.ts'
import { QuestionDialog } from '#src/forms/question-dialog.tsx'
import { projectActionWords, projectSettingsWords } from '../rows/project-words.ts'
import { ProjectCopyDialog } from './project-copy-dialog.tsx'

export type AdvancedSetting = {
  readonly projectName?: string
  readonly paused: boolean
  /** Only these hold up what people ask for. */
  readonly hasTasks: boolean
  readonly onPause: (pause: boolean) => Promise<void>
  readonly onRestart: () => Promise<void>
  readonly onSaveTemplate?: (template: { readonly name: string; readonly description: string }) => Promise<void>
  readonly onClone?: (name: string) => Promise<void>
  readonly onExport?: () => Promise<void>
  readonly archive?: { readonly archived: boolean; readonly onArchive: (archive: boolean) => Promise<void> }
  readonly onDelete?: () => void
}

type Action = 'pause' | 'restart' | 'export' | 'archive' | 'template' | 'clone'

type AdvancedSettingsProps = {
  readonly projectId: string
  readonly advanced: AdvancedSetting
  readonly disabled: boolean
  /** Closes the settings. */
  readonly onClose: () => void
}

/** What acts on the project as a whole, one thing at a time. */
export function AdvancedSettings({ projectId, advanced, disabled, onClose }: AdvancedSettingsProps) {
  const { paused, hasTasks, onPause, onRestart, onSaveTemplate, onClone, onExport, archive, onDelete } = advanced
  const [asked, setAsked] = useState<'archive' | 'template' | 'clone'>()
  const [busy, run] = useAction()
  const isBusy = busy !== undefined
  const isLocked = disabled || isBusy
  const name = advanced.projectName?.trim() || 'Project'
  const closeAsked = () => setAsked(undefined)
  const setArchived = async (archived: boolean) => {
    if (archive) await run('archive', () => archive.onArchive(archived))
    closeAsked()
  }

  return (
    <MwStack gap={4}>
      <Row
        id="project-pause"
        label={paused ? projectSettingsWords.paused : 'Pause project'}
        description={
          (paused
            ? 'Nothing runs here, schedules included, until you resume.'
            : 'Take a break or save credits. Work stops here until you resume.') +
          (hasTasks ? '' : ' What you ask for here still runs.')
        }
        action={paused ? projectActionWords.resume : projectSettingsWords.pause}
        disabled={isLocked}
        onClick={() => void run('pause', () => onPause(!paused))}
      />
      <Row
        id="project-restart"
        label="Restart the coordinator"
        description="Try this if the coordinator stops answering in the project chat."
        action={busy === 'restart' ? 'Restarting…' : projectActionWords.restart}
        disabled={isLocked}
        onClick={() => void run('restart', onRestart, projectActionWords.restarted)}
      />
      {(onSaveTemplate || onClone || onExport) && <Separator />}
      {onSaveTemplate && (
        <Row
          id="project-save-template"
          label="Save as template"
          description="Save this project's setup so anyone in this server can reuse it."
          action="Save template…"
          disabled={isBusy}
          onClick={() => setAsked('template')}
        />
      )}
      {onClone && (
        <Row
          id="project-clone"
          label="Clone project"
          description="Make a new copy of this project's setup without its secrets."
          action="Clone…"
          disabled={isBusy}
          onClick={() => setAsked('clone')}
        />
      )}
      {onExport && (
        <Row
          id="project-export"
          label="Export project"
          description="Download this project's notes, cards, and schedules without secrets."
          action={busy === 'export' ? 'Exporting…' : 'Export'}
          disabled={isBusy}
          onClick={() => void run('export', onExport, 'Project exported.')}
        />
      )}
      {(archive || onDelete) && <Separator />}
      {archive && (
        <Row
          id="project-archive"
          label={archive.archived ? 'Bring project back' : 'Archive project'}
          description={
            archive.archived
              ? 'Puts the project back in the list and lets its work run again.'
              : 'Hides the project and stops its schedules. You can bring it back from Archived projects in server settings.'
          }
          action={archive.archived ? 'Bring back' : projectActionWords.archive}
          disabled={isLocked}
          onClick={() => (archive.archived ? void setArchived(false) : setAsked('archive'))}
        />
      )}
      {onDelete && (
        <Row
          id="project-delete"
          label="Delete project"
          description="Removes the project, its threads and its own code. This can’t be undone."
          action={projectActionWords.deleteStart}
          variant="destructive"
          data-agent-confirm="Deletes this project with its chat, threads, tickets, memory, files and code. This can't be undone."
          disabled={disabled}
          onClick={() => {
            onClose()
            onDelete()
          }}
        />
      )}
      {asked === 'template' && onSaveTemplate && (
        <ProjectCopyDialog
          kind="template"
          projectId={projectId}
          initialName={`${name} template`}
          onSubmit={template => run('template', () => onSaveTemplate(template), 'Template saved.')}
          onCopied={closeAsked}
          onClose={closeAsked}
        />
      )}
      {asked === 'clone' && onClone && (
        <ProjectCopyDialog
          kind="clone"
          projectId={projectId}
          initialName={`${name} copy`}
          onSubmit={copy => run('clone', () => onClone(copy.name))}
          onCopied={() => {
            closeAsked()
            onClose()
          }}
          onClose={closeAsked}
        />
      )}
      {asked === 'archive' && (
        <ArchiveQuestion isBusy={isBusy} onArchive={() => void setArchived(true)} onClose={closeAsked} />
      )}
    </MwStack>
  )
}

/** Says what runs. Running answers whether it worked; a failure shows as a notice. */
function useAction() {
  const [busy, setBusy] = useState<Action>()
  const isRunning = useRef(false)
  const run = async (action: Action, act: () => Promise<void>, done?: string): Promise<boolean> => {
    if (isRunning.current) return false
    isRunning.current = true
    setBusy(action)
    const worked = await toastFailure(
      act().then(() => true),
      'Couldn’t do that. Try again.',
    )
    isRunning.current = false
    setBusy(undefined)
    if (worked && done) defaultToaster.success(done)
    return worked === true
  }
  return [busy, run] as const
}

type RowProps = Pick<ButtonProps, 'variant' | 'disabled'> & {
  readonly id: string
  readonly label: string
  readonly description: string
  /** On the button. */
  readonly action: string
  readonly onClick: () => void
  readonly 'data-agent-confirm'?: string
}

const Row = ({ id, label, description, action, variant = 'outline', ...button }: RowProps) => (
  <SettingRow data-setting={id}>
    <MwSettingRowLabel onClick={event => event.preventDefault()}>{label}</MwSettingRowLabel>
    <MwSettingRowDescription>{description}</MwSettingRowDescription>
    <MwSettingRowControl short>
      <Button size="small" variant={variant} {...button}>
        {action}
      </Button>
    </MwSettingRowControl>
  </SettingRow>
)

type ArchiveQuestionProps = {
  readonly isBusy: boolean
  readonly onArchive: () => void
  readonly onClose: () => void
}

const ArchiveQuestion = ({ isBusy, onArchive, onClose }: ArchiveQuestionProps) => (
  <QuestionDialog
    title="Archive this project?"
    description="It leaves the list and its schedules stop. You can bring it back from Archived projects in server settings."
    onClose={onClose}
  >
    <OutlineButton onClick={onClose}>Cancel</OutlineButton>
    <Button disabled={isBusy} onClick={onArchive}>
      Archive
    </Button>
  </QuestionDialog>
)
