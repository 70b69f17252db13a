import { pageFollowMode } from '#src/agent/following/page-follow-mode.ts'
import { BotScreens } from '#src/agent/walks/bot-screens.tsx'

/** All that bots and people who lead show on this screen. */
export const BotScreensWithFollowing = () => <BotScreens follow={pageFollowMode} />
