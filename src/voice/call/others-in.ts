import type { SfuMeeting } from '../transport/meeting.ts'
import type { SfuParticipant } from '../transport/participants.ts'

/** One's own second computer is nobody else. */
export const isOther = ({ self }: SfuMeeting, { userId }: SfuParticipant): boolean =>
  userId !== self.customParticipantId

export const isAlone = (meeting: SfuMeeting): boolean =>
  !meeting.participants.joined.toArray().some(one => isOther(meeting, one))
