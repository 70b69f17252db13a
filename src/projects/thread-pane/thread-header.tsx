import { type KeyboardEvent, type ReactNode, type SubmitEvent, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwPanelHeaderActions, MwPanelHeaderTitle, PanelHeader } from '#design/frame/panel-header.tsx'
import { MwShellHeader } from '#design/frame/shell-header.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { MwMenuContent, MwMenuItem } from '#design/menus/menu.tsx'
import { MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { threadPaneWords } from '#src/conversation/session-pane/session-texts.ts'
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
        title={thread.title}
        onSave={title => {
          setRenaming(false)
          void actions.rename(title)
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
        <Button variant="ghost" size="icon-small" aria-label={threadPaneWords.back} title="Back" onClick={onBack}>
          <MwIcon name="arrowLeft" />
        </Button>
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

type RenameFormProps = {
  readonly title: string
  readonly onSave: (title: string) => void
  readonly onClose: () => void
}

const MAX_TITLE_CHARS = 200

function RenameForm({ title, onSave, onClose }: RenameFormProps) {
  const [draft, setDraft] = useState(title)
  const name = draft.trim()
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    if (name) onSave(name)
  }
  const closeByKey = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return
    event.stopPropagation()
    onClose()
  }
  return (
    <MwRow as="form" gap={2} wrap={false} onSubmit={submit} onKeyDown={closeByKey}>
      <Input
        name="title"
        aria-label={threadPaneWords.titleLabel}
        required
        maxLength={MAX_TITLE_CHARS}
        // oxlint-disable-next-line jsx-a11y/no-autofocus -- the person has just asked to type here
        autoFocus
        value={draft}
        onValueChange={setDraft}
      />
      <Button type="button" variant="ghost" onClick={onClose}>
        Cancel
      </Button>
      <Button type="submit" disabled={!name}>
        {threadPaneWords.save}
      </Button>
    </MwRow>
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
        <MenuTrigger render={<Button variant="ghost" size="icon-small" aria-label={threadPaneWords.actions} />}>
          <MwIcon name="more" />
        </MenuTrigger>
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
