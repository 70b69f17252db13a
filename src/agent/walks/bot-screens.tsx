import { BotScreenOverlay } from './bot-screen-overlay.tsx'
import { BotScreenSessionsRunner } from './bot-screen-sessions-runner.tsx'
import type { FollowMode } from './follow-mode.ts'

/** Lets bots lead whoever is signed in, and shows it. */
export const BotScreens = ({ follow }: { readonly follow?: FollowMode }) => (
  <>
    <BotScreenOverlay follow={follow} />
    <BotScreenSessionsRunner follow={follow} />
  </>
)
