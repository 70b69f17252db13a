import type { RefObject } from 'react'
import { formatReference } from '#src/conversation/text/reference-links.ts'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import { PlaceIntro } from '../intro/place-intro.tsx'
import type { MessageViewProps } from './message-view-props.ts'
import type { ComposerHandle } from './view-composer.ts'

type ViewIntroProps = {
  readonly view: MessageViewProps
  readonly composer: RefObject<ComposerHandle | null>
  /** The composer is about to be asked for a bot. */
  readonly onBeginBot: () => void
}

/** The beginning of a place's history, whose steps and bots lead to the composer. */
export function ViewIntro({ view, composer, onBeginBot }: ViewIntroProps) {
  const { name, dm = false, thread = false, composerLabel, serverName, welcome, welcomeDone = [] } = view
  const { mentionables = [], onInvite, onStartProject, onSetupBot } = view
  const ask = ({ name: botName, seed }: AvatarMember) => {
    const mention = seed ? formatReference({ kind: 'bot', id: seed, label: botName }) : `@${botName}`
    composer.current?.begin(`${mention} `)
  }
  const tryBot = () => {
    if (onSetupBot) {
      onSetupBot()
    } else {
      onBeginBot()
      composer.current?.begin('/bot ')
    }
  }
  const setup = welcome &&
    !dm &&
    serverName !== undefined && {
      serverName,
      done: welcomeDone,
      bots: mentionables.filter(({ bot }) => bot),
      onAsk: ask,
      onInvite,
      onStartProject,
      onTryBot: tryBot,
    }
  return <PlaceIntro {...{ name, dm, thread, composerLabel }} welcome={setup || undefined} />
}
