import { botCursorFeed } from '#src/places/presence/cursor-feed.ts'
import { CursorOverlay } from '#src/places/presence/cursor-overlay.tsx'
import { BotScreenAsk } from './bot-screen-ask.tsx'
import { BotScreenNotices } from './bot-screen-notices.tsx'
import { FollowFrame } from './follow-frame.tsx'
import type { FollowMode } from './follow-mode.ts'

/** All that a person sees of bots on their screen, and of following others. */
export const BotScreenOverlay = ({ follow }: { readonly follow?: FollowMode }) => (
  <>
    <BotScreenAsk />
    <BotScreenNotices />
    <FollowFrame follow={follow} />
    <CursorOverlay feed={botCursorFeed} viewport />
  </>
)
