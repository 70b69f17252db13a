import type { ReactNode } from 'react'
import { Presence } from '#design/motion/presence.tsx'
import type { DrawMember, VoiceMember } from '../members/voice-member.ts'
import { type JoinedVoice, peopleIn } from './joined-voice.ts'
import { useLevelBinder } from './use-level-binder.ts'
import { useParticipantEvents } from './use-participant-events.ts'

const updates = ['audioUpdate', 'videoUpdate'] as const

type KitSpeakingProps = {
  readonly voice: JoinedVoice
  readonly members: readonly VoiceMember[]
  readonly row: DrawMember
}

/** The rows of a voice channel's people, with what only somebody in the call knows of them. */
export function KitSpeaking({ voice, members, row }: KitSpeakingProps): ReactNode {
  const { meeting } = voice
  useParticipantEvents(meeting, updates)
  const bindLevel = useLevelBinder(voice)
  const people = peopleIn(meeting)
  return (
    <Presence initial={false}>
      {members.map(member => {
        const person = people.find(({ customParticipantId }) => customParticipantId === member.id)
        const isMuted = person !== undefined && !person.audioEnabled && !person.listening
        const marks = {
          camera: person?.videoEnabled === true,
          deafened: person === meeting.self && voice.deafened && !member.deaf,
          muted: isMuted && !member.mute && !member.deaf,
        }
        return row(member, marks, ring => bindLevel(member.id, ring))
      })}
    </Presence>
  )
}
