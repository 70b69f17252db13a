import { IconButton } from '#design/button/icon-button.tsx'
import { voiceRecords } from '#modules/voice/records.ts'
import { Button } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { useRecordsView } from '#src/records/records-binding.tsx'
import type { VoiceSnapshot } from '../../call/voice-snapshot.ts'
import { dmCallTarget } from '../../call/voice-target.ts'
import { Tipped } from '../stage/voice-control-button.tsx'

type DmCallButtonProps = {
  readonly voice: VoiceSnapshot
  readonly dmId: string
  /** The person the chat is with. */
  readonly userId: string
  readonly name: string
  /** A chat between two. */
  readonly pair: boolean
  readonly selfId: string
}

/** Calls the chat, joins its call, or shows the one that one is in. */
export function DmCallButton({ voice, dmId, userId, name, pair, selfId }: DmCallButtonProps) {
  const { connected, target, call } = voice
  const room = `dm:${dmId}`
  const { data } = useRecordsView(voiceRecords, 'roomState', { scopeId: room, roomId: room })
  const going = data?.participants.some(person => person.userId !== selfId) ?? false
  const isIn = connected && target?.dm === true && target.channelId === dmId
  const press = () => void call(dmCallTarget(dmId, name, pair), { id: userId, name }, { going, selfId })
  return <DmCallButtonView state={isIn ? 'in' : going ? 'going' : 'idle'} name={name} onClick={press} />
}

type ViewProps = {
  readonly state: 'in' | 'going' | 'idle'
  readonly name: string
  readonly onClick: () => void
}

export function DmCallButtonView({ state, name, onClick }: ViewProps) {
  if (state === 'going') {
    return (
      <Button size="small" onClick={onClick}>
        <MwIcon name="phone" /> Join call
      </Button>
    )
  }
  const label = state === 'in' ? 'Show call' : `Call ${name}`
  return (
    <Tipped tip={label}>
      <IconButton icon="phone" tone="muted" size="icon" aria-label={label} onClick={onClick} />
    </Tipped>
  )
}
