import type { ReactNode } from 'react'
import { useMountEffect } from '#src/lib/use-effects.ts'
import { followers, followingState } from '../following/follow-stores.ts'
import { botScreenSessions, screenAsks, screenSuggestions, screenUndoNotice } from '../screen-tool/screen-stores.ts'
import { BotScreenAsk } from './bot-screen-ask.tsx'
import { BotScreenNotices } from './bot-screen-notices.tsx'
import { FollowFrame } from './follow-frame.tsx'

const nothing = () => {}

/** Fills the stores of the whole page while it is shown. */
function With({ fill, children }: { readonly fill: () => void; readonly children: ReactNode }) {
  useMountEffect(() => {
    fill()
    return () => {
      for (const store of [botScreenSessions, screenAsks, screenSuggestions, screenUndoNotice, followers]) store.set([])
      followingState.set(null)
    }
  })
  return children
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
  following: (
    <With
      fill={() => {
        const nora = { target: 'user:n', kind: 'user', id: 'n', name: 'Nora Lindqvist' } as const
        followingState.set({ ...nora, status: 'live', drifted: true })
        followers.set([
          { id: 'm', name: 'Mara Lindqvist' },
          { id: 'i', name: 'Ida' },
        ])
      }}
    >
      <FollowFrame />
    </With>
  ),
}

export const examples = {}
