import { voiceRecords } from '#modules/voice/records.ts'
import {
  MwMenuCheckboxItem,
  MwMenuItem,
  MwMenuSeparator,
  MwMenuSubmenuContent,
  MwMenuSubmenuTrigger,
} from '#design/menus/menu.tsx'
import { MenuSubmenuRoot } from '#kit/menus/menu/menu-parts.tsx'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { showVoiceProblem } from '../../call/voice-problem.ts'
import type { VoiceMember } from './voice-member.ts'

/** Of people who may moderate voice on the server. */
export type VoiceModeration = {
  readonly serverId: string
  /** The server's voice channels. */
  readonly channels: readonly { readonly id: string; readonly name: string }[]
}

type ItemsProps = {
  readonly member: VoiceMember
  readonly mod: VoiceModeration
  readonly channelId: string
  /** Stands apart from what is above. */
  readonly separated: boolean
}

export function MemberModerationItems({ member, mod, channelId, separated }: ItemsProps) {
  const { commands } = useRecords(voiceRecords)
  const them = { scopeId: `server:${mod.serverId}`, userId: member.id }
  const others = mod.channels.filter(({ id }) => id !== channelId)
  return (
    <>
      {separated && <MwMenuSeparator />}
      <MwMenuCheckboxItem
        value="server-mute"
        checked={member.mute ?? false}
        data-agent-confirm={member.mute ? `Lets ${member.name} speak again` : `Mutes ${member.name} for everybody`}
        onCheckedChange={serverMuted => tell(commands.moderate({ ...them, serverMuted }, DIRECT))}
      >
        Server mute
      </MwMenuCheckboxItem>
      <MwMenuCheckboxItem
        value="server-deafen"
        checked={member.deaf ?? false}
        data-agent-confirm={
          member.deaf ? `Lets ${member.name} hear the others again` : `Keeps ${member.name} from hearing the others`
        }
        onCheckedChange={serverDeafened => tell(commands.moderate({ ...them, serverDeafened }, DIRECT))}
      >
        Server deafen
      </MwMenuCheckboxItem>
      {others.length > 0 && (
        <MenuSubmenuRoot>
          <MwMenuSubmenuTrigger>Move to</MwMenuSubmenuTrigger>
          <MwMenuSubmenuContent>
            {others.map(({ id, name }) => (
              <MwMenuItem
                key={id}
                data-agent-confirm={`Moves ${member.name} to ${name}`}
                onSelect={() => tell(commands.move({ ...them, roomId: id, roomName: name }, DIRECT))}
              >
                {name}
              </MwMenuItem>
            ))}
          </MwMenuSubmenuContent>
        </MenuSubmenuRoot>
      )}
      <MwMenuItem
        destructive
        data-agent-confirm={`Disconnects ${member.name} from voice`}
        onSelect={() => tell(commands.disconnect(them, DIRECT))}
      >
        Disconnect
      </MwMenuItem>
    </>
  )
}

const DIRECT = { direct: true } as const

function tell(command: Parameters<typeof settleCommand>[0]): void {
  settleCommand(command).catch((error: unknown) => showVoiceProblem("Couldn't update their voice", error))
}
