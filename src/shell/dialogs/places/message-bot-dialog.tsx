import { Button, OutlineButton } from '#design/button/button.tsx'
import { Spinner } from '#design/indicators/spinner.tsx'
import { MwCenter, MwStack } from '#design/layout/stacks.tsx'
import { MwCommandEmpty, MwCommandGroupLabel, MwCommandList, MwCommandOption } from '#design/menus/command.tsx'
import { DialogHeading, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { Dialog } from '#design/overlays/dialog.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { Meta } from '#design/type/text.tsx'
import { CommandGroup } from '#kit/collections/command/command-parts.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { failureMessage } from '#src/backend/failure-message.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import { BotAvatar } from '#src/people/avatars/bot-avatar.tsx'
import { InlineCommand, InlineCommandInput } from '../inline-command.tsx'

type BotChoice = {
  readonly id: string
  readonly name: string
  readonly face?: string
  /** What it does, in one sentence. */
  readonly description: string
}

type MessageBotDialogProps = {
  /** The person's own; nothing while they are read. */
  readonly bots: readonly BotChoice[] | undefined
  /** Where a first bot can be made. */
  readonly serverName?: string
  /** Opens the chat. */
  readonly onPick: (botId: string) => Promise<unknown>
  readonly onOpenServer: () => void
  readonly onClose: () => void
}

/** Opens the chat with one of the person's bots. */
export function MessageBotDialog({ bots, serverName, onPick, onOpenServer, onClose }: MessageBotDialogProps) {
  const [isOpening, pick] = useBusy(async (botId: string) => {
    try {
      await onPick(botId)
      onClose()
    } catch (error) {
      defaultToaster.error(failureMessage(error, "Couldn't open the chat"))
    }
  })
  return (
    <Dialog
      open
      onOpenChange={open => !open && !isOpening && onClose()}
      initialFocus={bots?.length ? 'input' : undefined}
    >
      <DialogHeading title="Message a bot">{describe(bots)}</DialogHeading>
      {!bots && (
        <MwCenter padding={4}>
          <Spinner aria-label="Loading bots" />
        </MwCenter>
      )}
      {bots?.length === 0 && (
        <EmptyState
          icon="bot"
          title="No bots yet"
          description="Bots you make in a channel with /bot show up here so you can message them directly."
          action={
            <Button
              onClick={() => {
                onClose()
                onOpenServer()
              }}
            >
              Open {serverName ?? 'a server'}
            </Button>
          }
        />
      )}
      {bots && bots.length > 0 && <BotList bots={bots} disabled={isOpening} onPick={id => void pick(id)} />}
      <MwDialogFooter>
        <OutlineButton disabled={isOpening} onClick={onClose}>
          {isOpening ? 'Opening…' : 'Cancel'}
        </OutlineButton>
      </MwDialogFooter>
    </Dialog>
  )
}

function describe(bots: readonly BotChoice[] | undefined) {
  if (!bots) return 'Loading your bots.'
  return bots.length === 0 ? 'Start a direct chat with one of your bots.' : 'Pick a bot to open a direct chat.'
}

type BotListProps = {
  readonly bots: readonly BotChoice[]
  readonly disabled: boolean
  readonly onPick: (botId: string) => void
}

const BotList = ({ bots, disabled, onPick }: BotListProps) => (
  <InlineCommand onAction={onPick} autoHighlight>
    <InlineCommandInput aria-label="Find a bot" placeholder="Find a bot" disabled={disabled} />
    <MwCommandEmpty>No bots by that name.</MwCommandEmpty>
    <MwCommandList>
      <CommandGroup>
        <MwCommandGroupLabel>Your bots</MwCommandGroupLabel>
        {bots.map(({ id, name, face, description }) => (
          <MwCommandOption key={id} value={id} label={name} disabled={disabled}>
            <BotAvatar seed={face ?? id} size="small" />
            <MwStack gap={0}>
              {name}
              <Meta>{description}</Meta>
            </MwStack>
          </MwCommandOption>
        ))}
      </CommandGroup>
    </MwCommandList>
  </InlineCommand>
)
