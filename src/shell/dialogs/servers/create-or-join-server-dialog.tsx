import { type SubmitEvent, useState } from 'react'
import { LinkButton } from '#design/button/link-button.tsx'
import { LabelledField } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { Item, MwItemContent, MwItemDescription, MwItemMedia, MwItemTitle } from '#design/items/item.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { DialogHeading, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { MwTabsList, MwTabsTab, Tabs } from '#design/tabs/tabs.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { failureMessage } from '#src/backend/failure-message.ts'
import { CancelButton } from '#src/forms/cancel-button.tsx'
import { FormError } from '#src/forms/form-notes.tsx'
import { SubmitButton } from '#src/forms/submit-button.tsx'
import { thenTypeBelow } from '#src/forms/then-type-below.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import { ServerTile } from '#src/places/servers/server-tile.tsx'
import { type InvitePreview, useInvitePreview } from '../../joining/invite-preview.ts'
import { InviteCodeInput } from './invite-code-input.tsx'
import { badInviteCodeText, parseInviteCode } from './invite-codes.ts'

type ServerTab = 'create' | 'join'

type CreateOrJoinServerDialogProps = {
  readonly tab: ServerTab
  /** Proposed for a new server. */
  readonly defaultName: string
  /** False: it didn't come to it, and the dialog stays. */
  readonly onCreate: (name: string) => Promise<unknown>
  readonly onJoin: (code: string) => Promise<unknown>
  /** Leads to the public servers. */
  readonly onFind?: () => void
  readonly onClose: () => void
}

/** Looks up each code that is typed. */
export function CreateOrJoinServerDialog(props: CreateOrJoinServerDialogProps) {
  const [tab, setTab] = useState(props.tab)
  const [text, setText] = useState('')
  const code = parseInviteCode(text)
  const preview = useInvitePreview((tab === 'join' && code) || '')
  return <ServerDialog {...props} tab={tab} onTabChange={setTab} text={text} onTextChange={setText} preview={preview} />
}

type ServerDialogProps = CreateOrJoinServerDialogProps & {
  readonly onTabChange: (tab: ServerTab) => void
  /** The invite, as typed. */
  readonly text: string
  readonly onTextChange: (text: string) => void
  /** Nothing while it is looked up, null when there is no such invite. */
  readonly preview: InvitePreview | null | undefined
}

const TEXTS = {
  create: {
    title: 'Create a server',
    description: 'Give it a name. You can change it later.',
    action: 'Create',
    busy: 'Creating…',
    failure: "Couldn't create server",
  },
  join: {
    title: 'Join a server',
    description: 'Paste the invite link or code someone sent you.',
    action: 'Join',
    busy: 'Joining…',
    failure: "Couldn't join server",
  },
}

export function ServerDialog(props: ServerDialogProps) {
  const { tab, onTabChange, defaultName, text, onTextChange, preview, onCreate, onJoin, onFind, onClose } = props
  const [name, setName] = useState(defaultName)
  const { title, description, action, busy, failure } = TEXTS[tab]
  const code = parseInviteCode(text)
  const isComplete = tab === 'create' ? name.trim() !== '' : code !== null && preview !== null

  const [isBusy, send] = useBusy(async () => {
    try {
      const result = tab === 'create' ? await onCreate(name.trim()) : await onJoin(code ?? '')
      if (result !== false) onClose()
    } catch (error) {
      defaultToaster.error(failureMessage(error, failure))
    }
  })
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    if (isComplete) void send()
  }

  return (
    <OpenDialog onClose={onClose} initialFocus="input">
      <MwStack as="form" gap={4} noValidate onSubmit={submit}>
        <DialogHeading title={title}>{description}</DialogHeading>
        <Tabs
          value={tab}
          onValueChange={(next, details) => {
            onTabChange(next === 'join' ? 'join' : 'create')
            thenTypeBelow(details)
          }}
        >
          <MwTabsList aria-label="Create or join" fill followHover>
            <MwTabsTab value="create" disabled={isBusy}>
              Create
            </MwTabsTab>
            <MwTabsTab value="join" disabled={isBusy}>
              Join
            </MwTabsTab>
          </MwTabsList>
        </Tabs>
        {tab === 'create' ? (
          <LabelledField label="Server name">
            <Input
              ref={selectAll}
              placeholder="Weekend Hackers"
              maxLength={MAX_NAME_CHARS}
              disabled={isBusy}
              value={name}
              onValueChange={setName}
            />
          </LabelledField>
        ) : (
          <MwStack align="start">
            <InviteCodeInput
              value={text}
              onValueChange={onTextChange}
              disabled={isBusy}
              invalid={preview === null}
              busy={code !== null && preview === undefined}
            />
            <InviteResult isCode={text.trim() === '' || code !== null} preview={preview} />
            {onFind && (
              <LinkButton disabled={isBusy} onClick={onFind}>
                No invite? Find a public server
              </LinkButton>
            )}
          </MwStack>
        )}
        <MwDialogFooter>
          <CancelButton busy={isBusy} onClick={onClose} />
          <SubmitButton busy={isBusy} disabled={!isComplete}>
            {isBusy ? busy : action}
          </SubmitButton>
        </MwDialogFooter>
      </MwStack>
    </OpenDialog>
  )
}

const MAX_NAME_CHARS = 100

/** So that typing replaces what was proposed. */
const selectAll = (field: HTMLInputElement | null) => field?.select()

type InviteResultProps = Pick<ServerDialogProps, 'preview'> & { readonly isCode: boolean }

/** What the typed invite leads to. */
function InviteResult({ isCode, preview }: InviteResultProps) {
  if (!isCode) return <FormError>{badInviteCodeText}</FormError>
  if (preview === null) {
    return <FormError>This invite doesn't work. It may have been deleted along with its server.</FormError>
  }
  return preview && <InvitePreviewCard preview={preview} />
}

const InvitePreviewCard = ({ preview }: { readonly preview: InvitePreview }) => (
  <Item variant="muted">
    <MwItemMedia>
      <ServerTile server={preview} size="tile" />
    </MwItemMedia>
    <MwItemContent>
      <MwItemDescription>{preview.inviter} invited you to join</MwItemDescription>
      <MwItemTitle>{preview.name}</MwItemTitle>
      <MwItemDescription>
        {preview.members} {preview.members === 1 ? 'member' : 'members'}
      </MwItemDescription>
    </MwItemContent>
  </Item>
)
