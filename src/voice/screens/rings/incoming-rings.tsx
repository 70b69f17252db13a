import { useEffect, useState } from 'react'
import { currentProfileId } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { getHost } from '#src/host/host.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { playVoiceSound } from '../../audio/voice-sounds.ts'
import type { VoiceSnapshot } from '../../call/voice-snapshot.ts'
import type { CallPerson } from '../../call/voice-target.ts'
import { watchIncomingRings } from '../../transport/incoming-rings.ts'
import { appVoiceClient } from '../../transport/voice-client.ts'
import { createRingingChats } from './ringing-chats.ts'

type IncomingRingsProps = {
  readonly voice: VoiceSnapshot
  /** Lets nobody ring. */
  readonly quiet: boolean
  readonly onAnswer: (dmId: string, from: CallPerson) => void
}

/** Rings while somebody calls in one of the person's direct chats. */
export function IncomingRings({ voice: { target }, quiet, onAnswer }: IncomingRingsProps) {
  const { client } = useModulesConnection()
  const me = currentProfileId()
  const { answer } = useSteady({ answer: onAnswer })
  const [voiceClient] = useState(appVoiceClient)
  const [ringing] = useState(() =>
    createRingingChats({
      playRing: () => playVoiceSound('ring'),
      tell: rings => getHost()?.setRings(rings.map(({ dmId: chatId, at, from }) => ({ chatId, at, name: from.name }))),
      answer,
      decline(dmId) {
        const room = `dm:${dmId}`
        void voiceClient.decline({ scopeId: room, roomId: room }).catch(() => {}) // it ends by itself
      },
    }),
  )
  const currentChat = target?.dm ? target.channelId : undefined
  useEffect(() => ringing.setCurrentChat(currentChat), [ringing, currentChat])
  useEffect(() => {
    if (quiet || !me) return undefined
    const stop = watchIncomingRings(voiceClient, client, me, ringing.deliver)
    return () => {
      stop()
      ringing.stop()
    }
  }, [ringing, voiceClient, client, me, quiet])
  return null
}
