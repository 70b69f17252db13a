import { MembersContext } from '#src/people/looks/member-look.ts'
import { CallStageSwitch, StreamStageSwitch } from '#src/voice/screens/live/stage-switches.tsx'
import type { WorkspaceState } from './workspace-state.ts'

/** The call, or a screen that is watched, in the place of the open conversation. */
export function CallCover({ workspace }: { readonly workspace: WorkspaceState }) {
  const { voice, people, slots, openCallChat } = workspace
  return (
    <MembersContext value={people}>
      {voice.watching === null ? (
        <CallStageSwitch
          voice={voice}
          leading={slots.leading}
          onChat={voice.target?.dm ? openCallChat : undefined}
          chatOpen={false}
        />
      ) : (
        <StreamStageSwitch voice={voice} leading={slots.leading} />
      )}
    </MembersContext>
  )
}
