import { type KeyboardEvent, type ReactNode, type SubmitEvent, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwPanelHeaderActions, MwPanelHeaderTitle, PanelHeader } from '#design/frame/panel-header.tsx'
import { MwShellHeader } from '#design/frame/shell-header.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MwMenuContent, MwMenuItem } from '#design/menus/menu.tsx'
import { isComposing } from '#kit/core/parts/part-handlers.ts'
import { MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { COULD_NOT_SAVE } from '#src/backend/failure-message.ts'
import { threadPaneWords } from '#src/conversation/session-pane/session-texts.ts'
import { OvertakenNotice } from '#src/forms/overtaken-notice.tsx'
import { type EditOptions, useEdit } from '#src/forms/use-edit.ts'
import { textIn } from '#src/host/drafts/drafts.ts'
import { SetAsideDialog } from '../set-aside/set-aside-dialog.tsx'
import { type ThreadChoice, threadLook } from '../threads/thread-look.ts'
import { ThreadStatus } from '../threads/thread-status.tsx'
import { threadMoveConfirm } from './thread-words.ts'
import type { ReadyThread } from './use-opened-thread.ts'
import type { ThreadPaneActions } from './use-thread-pane-actions.ts'

type ThreadHeaderProps = {
  readonly opened: ReadyThread
  readonly actions: ThreadPaneActions
  readonly canFork: boolean
  /** Stands before the thread's state. */
  readonly extra: ReactNode
  readonly onBack: () => void
}

export function ThreadHeader({ opened, actions, canFork, extra, onBack }: ThreadHeaderProps) {
  const { thread } = opened
  const [isRenaming, setRenaming] = useState(false)
  if (isRenaming) {
    return (
      <RenameForm
        thread={thread}
        onSave={async (title, requestId) => {
          setRenaming(false)
          if (!(await actions.rename(title, requestId))) throw new Error(COULD_NOT_SAVE)
        }}
        onClose={() => setRenaming(false)}
      />
    )
  }
  const rename = () => {
    actions.clearProblem()
    setRenaming(true)
  }
  return (
    <MwShellHeader placement="flow" data-slot="pane-header">
      <PanelHeader>
        <IconButton icon="arrowLeft" aria-label={threadPaneWords.back} title="Back" onClick={onBack} />
        <MwPanelHeaderTitle>{thread.title}</MwPanelHeaderTitle>
        <MwPanelHeaderActions>
          {extra}
          <ThreadStatus thread={thread} />
          <ActionsMenu opened={opened} actions={actions} canFork={canFork} onRename={rename} />
        </MwPanelHeaderActions>
      </PanelHeader>
    </MwShellHeader>
  )
}

type RenameFormProps = Pick<EditOptions<string>, 'onSave'> & {
  readonly thread: ReadyThread['thread']
  readonly onClose: () => void
}

const MAX_TITLE_CHARS = 200

function RenameForm({ thread: { id, projectId, title }, onSave, onClose }: RenameFormProps) {
  const edit = useEdit({ value: title, place: textIn(projectId, `thread-title:${id}`), onSave })
  const { draft, base, status } = edit
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    if (draft === base) onClose()
    else edit.saveDraft()
  }
  const cancel = () => {
    edit.revert()
    onClose()
  }
  const closeByKey = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || isComposing(event.nativeEvent)) return
    event.stopPropagation()
    cancel()
  }
  return (
    <MwStack as="form" gap={2} onSubmit={submit} onKeyDown={closeByKey}>
      <MwRow gap={2} wrap={false}>
        <Input
          name="title"
          aria-label={threadPaneWords.titleLabel}
          required
          maxLength={MAX_TITLE_CHARS}
          // oxlint-disable-next-line jsx-a11y/no-autofocus -- the person has just asked to type here
          autoFocus
          value={draft}
          onValueChange={text => edit.edit(text)}
        />
        <Button variant="ghost" onClick={cancel}>
          Cancel
        </Button>
        <Button type="submit" disabled={!draft.trim() || status === 'overtaken'}>
          {threadPaneWords.save}
        </Button>
      </MwRow>
      {status === 'overtaken' && <OvertakenNotice theirs={base} onKeepMine={edit.saveOver} onTakeTheirs={cancel} />}
    </MwStack>
  )
}

type ActionsMenuProps = Omit<ThreadHeaderProps, 'extra' | 'onBack'> & { readonly onRename: () => void }

function ActionsMenu({ opened, actions, canFork, onRename }: ActionsMenuProps) {
  const { thread, can, asked } = opened
  const [isSettingAside, setSettingAside] = useState(false)
  const { menu } = threadLook({ thread, can: [...can] })
  if (asked !== 'known' || (menu.length === 0 && !canFork)) return null

  const choose = (control: ThreadChoice['control']) => {
    if (control === 'rename') onRename()
    else if (control === 'setAside') setSettingAside(true)
    else void actions.move(control)
  }
  const entry = ({ control, label }: ThreadChoice) => (
    <MwMenuItem key={control} data-agent-confirm={confirmOf(control)} onSelect={() => choose(control)}>
      {label}
    </MwMenuItem>
  )
  const isRename = ({ control }: ThreadChoice) => control === 'rename'
  return (
    <>
      <MenuRoot>
        <MenuTrigger render={<IconButton icon="more" aria-label={threadPaneWords.actions} />} />
        <MwMenuContent align="end">
          {menu.filter(isRename).map(entry)}
          {canFork && <MwMenuItem onSelect={() => void actions.fork()}>{threadPaneWords.fork}</MwMenuItem>}
          {menu.filter(choice => !isRename(choice)).map(entry)}
        </MwMenuContent>
      </MenuRoot>
      <SetAsideDialog
        title={thread.title}
        open={isSettingAside}
        onOpenChange={setSettingAside}
        onSet={until => {
          setSettingAside(false)
          void actions.setAside(until)
        }}
      />
    </>
  )
}

const confirmOf = (control: ThreadChoice['control']): string | undefined =>
  control === 'stop' || control === 'finish' ? threadMoveConfirm[control] : undefined
