import type { ServerRelation, ServerView } from '#src/places/directory/use-server-view.ts'

const CHAT_ONLY =
  "You're chat-only here: you can read, chat and join voice. To use bots and build, ask for a seat in the server's settings, under People."

/** Why somebody may not do something with bots in a server; nothing where they may. */
export function refusedBots(server: ServerView | undefined, right: ServerRelation): string | undefined {
  if (!server?.can || server.can.includes(right)) return undefined
  return server.kind === 'business' && !server.can.includes('seat')
    ? CHAT_ONLY
    : `Your role here doesn't let you ${right === 'can_create_bots' ? 'make' : 'ask'} bots.`
}
