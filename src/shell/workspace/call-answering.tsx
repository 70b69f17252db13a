import { useRouter } from '@tanstack/react-router'
import { dmCallTarget } from '#src/voice/call/voice-target.ts'
import { isPair } from '#src/places/directory/direct-chat.ts'
import { IncomingRings } from '#src/voice/screens/rings/incoming-rings.tsx'
import type { WorkspaceState } from './workspace-state.ts'

type CallAnsweringProps = Pick<WorkspaceState, 'voice' | 'me' | 'dms'>

/** Rings when somebody calls, and leads to their chat when the person answers. */
export function CallAnswering({ voice, me, dms }: CallAnsweringProps) {
  const router = useRouter()
  return (
    <IncomingRings
      voice={voice}
      quiet={me.status === 'dnd'}
      onAnswer={(dmId, from) => {
        const dm = dms?.find(({ id }) => id === dmId)
        void voice.answer(dmCallTarget(dmId, from.name, dm !== undefined && isPair(dm)), from)
        void router.navigate({ to: '/channels/dms/$dmId', params: { dmId } })
      }}
    />
  )
}
