import * as stylex from '@stylexjs/stylex'
import { Suspense } from 'react'
import { Presence, PresenceItem } from '#design/motion/presence.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { useMemberLook } from '#src/people/looks/member-look.ts'
import type { VoiceSnapshot } from '../../call/voice-snapshot.ts'
import type { VoiceTarget } from '../../call/voice-target.ts'
import { isJoined } from '../live/joined-voice.ts'
import { LateSpeaking } from '../live/load-voice-kit.ts'
import type { VoiceModeration } from './member-moderation-items.tsx'
import { MemberVoiceMenu } from './member-voice-menu.tsx'
import { VoiceMemberRow } from './voice-member-row.tsx'
import type { DrawMember, VoiceMember } from './voice-member.ts'

type VoiceMemberListProps = {
  readonly members: readonly VoiceMember[]
  readonly voice: VoiceSnapshot
  /** The channel. */
  readonly target: VoiceTarget
  readonly mod?: VoiceModeration
}

/** Who is in a voice channel. */
export function VoiceMemberList({ members, voice, target, mod }: VoiceMemberListProps) {
  const look = useMemberLook()
  const row = makeVoiceMemberRow({
    look,
    selfId: voice.meeting?.self.customParticipantId,
    watch: userId => voice.watch(target, userId),
    mod,
    channelId: target.channelId,
  })
  const plain = <Presence initial={false}>{members.map(member => row(member))}</Presence>
  return (
    <ul aria-label="In this channel" {...stylex.props(styles.list)}>
      {isJoined(voice) && voice.target?.channelId === target.channelId ? (
        <Suspense fallback={plain}>
          <LateSpeaking voice={voice} members={members} row={row} />
        </Suspense>
      ) : (
        plain
      )}
    </ul>
  )
}

type RowParts = {
  readonly look: ReturnType<typeof useMemberLook>
  /** Oneself in the call, if there is one. */
  readonly selfId: string | undefined
  readonly watch: (userId: string) => void
  readonly mod: VoiceModeration | undefined
  readonly channelId: string
}

export function makeVoiceMemberRow({ look, selfId, watch, mod, channelId }: RowParts): DrawMember {
  return (member, marks, ringRef) => {
    const { id, name, mute, deaf, listening, live } = member
    const isSelf = id === selfId
    const row = (
      <VoiceMemberRow
        {...marks}
        member={look(id, name)}
        serverMuted={mute}
        serverDeafened={deaf}
        listening={listening}
        onWatch={live ? () => watch(id) : undefined}
        ringRef={ringRef}
      />
    )
    return (
      <PresenceItem as="li" preset="side" key={id}>
        {isSelf && !mod ? (
          row
        ) : (
          <MemberVoiceMenu member={member} self={isSelf} mod={mod} channelId={channelId}>
            {row}
          </MemberVoiceMenu>
        )}
      </PresenceItem>
    )
  }
}

const styles = stylex.create({
  list: {
    listStyle: 'none',
    margin: 0,
    paddingBlock: spaceTokens.size1,
    paddingInlineStart: spaceTokens.size6,
    position: 'relative',
  },
})
