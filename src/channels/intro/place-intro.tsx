import { ConversationIntro } from '#src/conversation/system-rows/conversation-notes.tsx'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import { type IntroPlace, introSentence, introTitle, isAllDone } from './intro-texts.ts'
import { offeredSteps, ServerSetupRows, type SetupHandlers } from './server-setup-rows.tsx'

type PlaceIntroProps = Omit<IntroPlace, 'welcome'> & {
  /** Of the server's welcome channel. */
  readonly welcome?: SetupHandlers & {
    readonly serverName: string
    readonly done: readonly string[]
    readonly bots: readonly AvatarMember[]
    readonly onAsk: (bot: AvatarMember) => void
  }
}

/** Says where a conversation begins, and in a new server's first channel what to do there. */
export function PlaceIntro({ welcome, ...place }: PlaceIntroProps) {
  const steps = welcome ? offeredSteps(welcome) : []
  const texts: IntroPlace = {
    ...place,
    ...(welcome && {
      welcome: { serverName: welcome.serverName, steps, allDone: isAllDone(steps, welcome.done) },
    }),
  }
  return (
    <ConversationIntro title={introTitle(texts)} description={introSentence(texts)}>
      {welcome && <ServerSetupRows {...welcome} />}
    </ConversationIntro>
  )
}
