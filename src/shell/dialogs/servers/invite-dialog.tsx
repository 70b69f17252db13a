import { useEffect, useRef } from 'react'
import { Button, OutlineButton } from '#design/button/button.tsx'
import { MwButtonSpinner } from '#design/button/button-spinner.tsx'
import { OptionSelect } from '#design/choices/option-select.tsx'
import { MwSelectContent, MwSelectItem, MwSelectTrigger, Select } from '#design/choices/select.tsx'
import { LabelledField } from '#design/fields/field.tsx'
import { MwGrid } from '#design/layout/stacks.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { DialogHeading, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { defaultInviteOptions, type InviteOptions } from '#modules/member/invite-options.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import { InviteLinkRow } from '#src/places/servers/invite-link-row.tsx'

type InviteDialogProps = {
  readonly serverName: string
  /** To choose from. */
  readonly servers?: readonly { readonly id: string; readonly name: string }[]
  readonly selectedServerId?: string
  /** Asked for where no server is open. */
  readonly fromDms?: boolean
  /** Absent until it is made. */
  readonly link?: string
  readonly settings?: InviteOptions
  readonly error?: string
  readonly onServerChange?: (serverId: string) => void
  readonly onSettings?: (settings: InviteOptions) => void
  readonly onCreate?: () => Promise<unknown>
  readonly onCopy: (link: string) => Promise<unknown>
  readonly onClose: () => void
}

/** Makes a link by which others can join a server. */
export function InviteDialog(props: InviteDialogProps) {
  const { serverName, servers = [], selectedServerId, fromDms = false, link, error } = props
  const { settings = defaultInviteOptions, onServerChange, onSettings, onCreate, onCopy, onClose } = props
  const selected = servers.find(({ id }) => id === selectedServerId) ?? servers[0]
  const [isBusy, create] = useBusy(async () => {
    await onCreate?.()
  })
  const isLinkShown = link !== undefined || !onCreate
  const content = useRef<HTMLDivElement>(null)
  useEffect(() => {
    // The button that made the link, and had the focus, is gone.
    if (link !== undefined) content.current?.querySelector<HTMLElement>('[data-copy]')?.focus()
  }, [link])

  return (
    <OpenDialog
      onClose={onClose}
      data-follow-ignore=""
      ref={content}
      initialFocus={isLinkShown ? '[data-copy]' : '[data-create]'}
    >
      <DialogHeading title={fromDms ? 'Invite a friend to a server' : `Invite people to ${serverName}`}>
        {fromDms
          ? describeFriends(selected?.name ?? serverName, servers.length > 1)
          : 'Anyone with the link can join until it ends. It shows them the server and how to get harborloom.'}
      </DialogHeading>
      {servers.length > 1 && onServerChange && (
        <LabelledField label="Server">
          <OptionSelect
            label="Server"
            options={servers.map(({ id, name }) => ({ value: id, label: name }))}
            value={selected?.id ?? null}
            disabled={isBusy}
            onChoose={onServerChange}
          />
        </LabelledField>
      )}
      {isLinkShown && <InviteLinkRow label="Invite link" value={link} onCopy={onCopy} />}
      {onSettings && <InviteSettings settings={settings} disabled={isBusy} onChange={onSettings} />}
      <FailureCallout>{error}</FailureCallout>
      {onCreate && (
        <MwDialogFooter>
          <OutlineButton onClick={onClose}>{link === undefined ? 'Cancel' : 'Done'}</OutlineButton>
          {link === undefined && (
            <Button
              data-create=""
              data-agent-confirm="Makes a link that lets others in"
              disabled={isBusy}
              aria-busy={isBusy}
              onClick={() => void create()}
            >
              <MwButtonSpinner />
              Create invite link
            </Button>
          )}
        </MwDialogFooter>
      )}
    </OpenDialog>
  )
}

const describeFriends = (server: string, hasChoice: boolean) =>
  hasChoice
    ? 'People you share a server with show up in Friends to message. Pick a server and create an invite link.'
    : `People in ${server} show up in Friends to message. Create an invite link for ${server} to share.`

const ENDS = [
  { value: '1', label: '1 hour' },
  { value: '24', label: '1 day' },
  { value: '168', label: '7 days' },
  { value: '720', label: '30 days' },
  { value: 'never', label: 'No end' },
]
const LIMITS = [
  { value: 'none', label: 'No limit' },
  ...[1, 5, 10, 25, 100].map(uses => ({ value: String(uses), label: usesText(uses) })),
]

function usesText(uses: number) {
  return uses === 1 ? '1 use' : `${uses} uses`
}

type InviteSettingsProps = {
  readonly settings: InviteOptions
  readonly disabled: boolean
  readonly onChange: (settings: InviteOptions) => void
}

function InviteSettings({ settings, disabled, onChange }: InviteSettingsProps) {
  const { hours, maxUses } = settings
  const end = hours === null ? 'never' : String(hours)
  const limit = maxUses === null ? 'none' : String(maxUses)
  return (
    <MwGrid columns={2}>
      <Choice
        label="Link ends"
        value={end}
        shown={`Ends: ${labelOf(ENDS, end) ?? `${hours} hours`}`}
        choices={ENDS}
        disabled={disabled}
        onPick={value => onChange({ ...settings, hours: value === 'never' ? null : Number(value) })}
      />
      <Choice
        label="Use limit"
        value={limit}
        shown={labelOf(LIMITS, limit) ?? usesText(maxUses ?? 0)}
        choices={LIMITS}
        disabled={disabled}
        onPick={value => onChange({ ...settings, maxUses: value === 'none' ? null : Number(value) })}
      />
    </MwGrid>
  )
}

type Choices = readonly { readonly value: string; readonly label: string }[]
const labelOf = (choices: Choices, value: string) => choices.find(choice => choice.value === value)?.label

type ChoiceProps = {
  readonly label: string
  readonly value: string
  /** Also for a value that isn't among the choices. */
  readonly shown: string
  readonly choices: Choices
  readonly disabled: boolean
  readonly onPick: (value: string) => void
}

const Choice = ({ label, value, shown, choices, disabled, onPick }: ChoiceProps) => (
  <Select<string> value={value} disabled={disabled} onValueChange={picked => picked !== null && onPick(picked)}>
    <MwSelectTrigger aria-label={label}>{shown}</MwSelectTrigger>
    <MwSelectContent>
      {choices.map(choice => (
        <MwSelectItem key={choice.value} value={choice.value}>
          {choice.label}
        </MwSelectItem>
      ))}
    </MwSelectContent>
  </Select>
)
