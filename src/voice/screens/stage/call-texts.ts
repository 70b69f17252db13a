import { channelRecords } from '#modules/channel/records.ts'
import { directChatRecords } from '#modules/direct-chat/records.ts'
import { useRecordsView } from '#src/records/records-binding.tsx'
import type { VoiceSnapshot } from '../../call/voice-snapshot.ts'
import type { VoiceTarget } from '../../call/voice-target.ts'

export const shareWaitText = 'Getting ready to share…'
export const notConnectedLock = "Ready when you're connected"

/** The call's name as it is now. */
export function useCallTitle(target: VoiceTarget | null): string {
  const { dm = false, channelId, serverId } = target ?? {}
  // With the same inputs as the sidebar's lists, so that nothing is asked twice.
  const chats = useRecordsView(directChatRecords, 'mine', dm ? { limit: 100 } : undefined)
  const channels = useRecordsView(channelRecords, 'list', serverId ? { serverId, includeArchived: true } : undefined)
  const known = dm
    ? chats.data?.items.find(({ id }) => id === channelId)
    : channels.data?.items.find(({ id, archived }) => id === channelId && !archived)
  return known?.name || callFallbackTitle(target)
}

export function callFallbackTitle(target: VoiceTarget | null): string {
  if (!target) return 'Call'
  return target.dm ? target.channelName.replace(/^@/, '') : target.channelName
}

export const callingStatus = (isAnswering: boolean): string => (isAnswering ? 'Connecting…' : 'Calling…')

type Waits = Pick<VoiceSnapshot, 'reconnecting' | 'calling' | 'awaited'>

export function callStatus({ reconnecting, calling, awaited }: Waits, isPoor: boolean): string | undefined {
  if (reconnecting) return 'Reconnecting…'
  if (calling) return callingStatus(false)
  if (awaited) return callingStatus(true)
  return isPoor ? 'Poor connection' : undefined
}

/** What agents must have confirmed before the others in a call get to hear or see the person. */
export const consentTexts = {
  microphone: 'Lets the others in the call hear you',
  camera: 'Lets the others in the call see you',
  screen: 'Shows your screen to the others in the call',
} as const
