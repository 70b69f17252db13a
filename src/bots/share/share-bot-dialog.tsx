import { MwStack } from '#design/layout/stacks.tsx'
import { DialogHeading } from '#design/overlays/dialog-parts.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { LoadingLine } from '#design/states/loading-line.tsx'
import { Text } from '#design/type/text.tsx'
import { InviteLinkRow } from '#src/places/servers/invite-link-row.tsx'
import { BotInviteForm, type BotInviteFormProps } from './bot-invite-form.tsx'

type ShareBotDialogProps = BotInviteFormProps & {
  /** Empty while it is made. */
  readonly link: string
  readonly onCopy: (link: string) => Promise<void>
  readonly onClose: () => void
}

/** Hands out the link with which others take a copy of a bot. */
export const ShareBotDialog = ({ name, link, onCopy, onInvite, onClose }: ShareBotDialogProps) => (
  <OpenDialog onClose={onClose} initialFocus="[data-copy]">
    <DialogHeading title={`Share ${name}`}>
      {`Anyone with the link gets their own copy of ${name} as it is now: its job, model, routing instructions, routines and connectors. Your sign-ins and its memory stay with you.`}
    </DialogHeading>
    <InviteLinkRow label="Bot link" value={link || undefined} onCopy={onCopy} />
    <MwStack as="section" gap={2} aria-label="Or email it to friends">
      <Text as="h3" variant="formLabel">
        Or email it to friends
      </Text>
      {link ? <BotInviteForm name={name} onInvite={onInvite} /> : <LoadingLine>Making the link…</LoadingLine>}
    </MwStack>
  </OpenDialog>
)
