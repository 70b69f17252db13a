import { useEffect, useEffectEvent, useRef } from 'react'
import type { VoiceSnapshot } from '#src/voice/call/voice-snapshot.ts'
import type { PlaceState } from '../place/place-state.ts'

/** Keeps the call in step with where the person is, and with what is still there. */
export function useCallPlace({ sid, cid, server }: PlaceState, voice: VoiceSnapshot, beside: boolean): void {
  const { connected, target } = voice
  const isGone =
    connected &&
    target !== null &&
    // Other servers may be open meanwhile.
    target.serverId === server?._id &&
    server !== undefined &&
    !server.channels.some(({ _id }) => _id === target.channelId)
  const leave = useEffectEvent(() => voice.leave())
  useEffect(() => {
    if (isGone) void leave()
  }, [isGone])

  const place = `${sid}/${cid}`
  const last = useRef(place)
  const move = useEffectEvent(() => {
    // The person who answers comes to the chat after the call has begun.
    const isItsChat = (beside || target?.dm) && target?.channelId === cid
    if (!isItsChat) voice.stopWatching()
  })
  useEffect(() => {
    if (last.current === place) return
    last.current = place
    move()
  }, [place])
}
