import { useState } from 'react'
import { Button, OutlineButton } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwMenuContent, MwMenuItem, MwMenuSeparator } from '#design/menus/menu.tsx'
import { MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import type { Trigger } from '#modules/trigger/data.ts'
import { QuestionDialog } from '#src/forms/question-dialog.tsx'
import type { TaskLook } from './task-look.ts'
import { useTaskActions } from './use-scheduled-tasks.ts'

type ScheduledTaskMenuProps = {
  readonly task: Trigger
  readonly look: TaskLook
  readonly canEdit: boolean
  readonly onEdit: () => void
  readonly onRemoved?: () => void
}

/** Runs, changes and deletes a task. */
export function ScheduledTaskMenu({ task, look, canEdit, onEdit, onRemoved }: ScheduledTaskMenuProps) {
  const { runNow, remove } = useTaskActions(task)
  const [isAsking, setAsking] = useState(false)
  const close = () => setAsking(false)
  return (
    <>
      <MenuRoot>
        <MenuTrigger render={<IconButton icon="more" aria-label={`More for ${look.name}`} />} />
        <MwMenuContent align="end">
          <MwMenuItem disabled={!mayRun(look, canEdit)} onSelect={() => void runNow()}>
            <MwIcon name="play" size="small" />
            Run now
          </MwMenuItem>
          <MwMenuItem disabled={!canEdit} onSelect={onEdit}>
            <MwIcon name="edit" size="small" />
            Edit
          </MwMenuItem>
          <MwMenuSeparator />
          <MwMenuItem destructive disabled={!canEdit} onSelect={() => setAsking(true)}>
            <MwIcon name="close" size="small" />
            Delete
          </MwMenuItem>
        </MwMenuContent>
      </MenuRoot>
      {isAsking && (
        <DeleteScheduledTask
          name={look.name}
          onClose={close}
          onConfirm={async () => {
            close()
            if (await remove()) onRemoved?.()
          }}
        />
      )}
    </>
  )
}

export const mayRun = ({ state }: TaskLook, canEdit: boolean): boolean => canEdit && state === 'on'

type DeleteProps = { readonly name: string; readonly onClose: () => void; readonly onConfirm: () => Promise<void> }

function DeleteScheduledTask({ name, onClose, onConfirm }: DeleteProps) {
  const text = `Delete the scheduled task “${name}”? It stops running and its history is removed.`
  return (
    <QuestionDialog title="Delete this scheduled task?" description={text} onClose={onClose}>
      <OutlineButton onClick={onClose}>Keep it</OutlineButton>
      <Button variant="destructive" data-agent-confirm={text} onClick={() => void onConfirm()}>
        Delete
      </Button>
    </QuestionDialog>
  )
}
