import { type ReactNode, useState } from 'react'
import { useMountEffect } from '#src/lib/use-effects.ts'
import { valueStore } from '#src/lib/value-store.ts'
import { botScreenSessions, screenAsks, screenSuggestions, screenUndoNotice } from '../screen-tool/screen-stores.ts'
import { BotScreenAsk } from './bot-screen-ask.tsx'
import { BotScreenNotices } from './bot-screen-notices.tsx'
import { FollowFrame } from './follow-frame.tsx'
import { type Follower, type FollowingState, NO_FOLLOW_MODE } from './follow-mode.ts'

const nothing = () => {}

/** Fills the stores of the whole page while it is shown. */
function With({ fill, children }: { readonly fill: () => void; readonly children: ReactNode }) {
  useMountEffect(() => {
    fill()
    return () => {
      for (const store of [botScreenSessions, screenAsks, screenSuggestions, screenUndoNotice]) store.set([])
    }
  })
  return children
}

const Following = () => {
  const [follow] = useState(() => ({
    ...NO_FOLLOW_MODE,
    followingState: valueStore<FollowingState | null>({
      target: 'user:n',
      kind: 'user',
      id: 'n',
      name: 'Nora Lindqvist',
      status: 'live',
      drifted: true,
    }),
    followers: valueStore<readonly Follower[]>([
      { id: 'm', name: 'Mara Lindqvist' },
      { id: 'i', name: 'Ida' },
    ]),
  }))
  return <FollowFrame follow={follow} />
}

export const coveringExamples = {
  'a bot leads': (
    <With
      fill={() => {
        botScreenSessions.set([{ id: 'a', bot: 'Scout', step: 'Search messages', stop: nothing }])
        screenSuggestions.set([
          { id: 's', bot: 'Scout', note: 'a shorter name for the channel', count: 1, keep: nothing, revert: nothing },
        ])
        screenUndoNotice.set([
          {
            id: 'bots',
            bot: 'Scout',
            count: 3,
            details: ['Scout set Volume to 40'],
            dismiss: nothing,
            undo: async () => {},
          },
        ])
      }}
    >
      <FollowFrame />
      <BotScreenNotices />
    </With>
  ),
  'a walk that was stopped': (
    <With fill={() => botScreenSessions.set([{ id: 'a', bot: 'Scout', stop: nothing, carryOn: nothing }])}>
      <FollowFrame />
    </With>
  ),
  'a question': (
    <With
      fill={() =>
        screenAsks.set([
          {
            id: 1,
            bot: 'Scout',
            sentence: "Deletes the channel. This can't be undone.",
            action: 'press',
            label: 'Delete',
            answer: nothing,
          },
        ])
      }
    >
      <BotScreenAsk />
    </With>
  ),
  following: <Following />,
}

export const examples = {}
