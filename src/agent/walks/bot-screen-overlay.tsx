import { botCursorFeed } from '#src/places/presence/cursor-feed.ts'
import { CursorOverlay } from '#src/places/presence/cursor-overlay.tsx'
import { BotScreenAsk } from './bot-screen-ask.tsx'
import { BotScreenNotices } from './bot-screen-notices.tsx'
import { FollowFrame } from './follow-frame.tsx'

/** All that a person sees of bots on their screen, and of following others. */
export const BotScreenOverlay = () => (
  <>
    <BotScreenAsk />
    <BotScreenNotices />
    <FollowFrame />
    <CursorOverlay feed={botCursorFeed} viewport />
  </>
)
