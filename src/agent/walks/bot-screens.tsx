import { pageFollowMode } from '../following/page-follow-mode.ts'
import { BotScreenOverlay } from './bot-screen-overlay.tsx'
import { BotScreenSessionsRunner } from './bot-screen-sessions-runner.tsx'

/** Lets bots and others lead whoever is signed in, and shows it. */
export const BotScreens = () => (
  <>
    <BotScreenOverlay follow={pageFollowMode} />
    <BotScreenSessionsRunner follow={pageFollowMode} />
  </>
)
