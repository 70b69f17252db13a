import type { ServerRelation, ServerView } from '#src/places/directory/use-server-view.ts'

const CHAT_ONLY =
  "You're chat-only here: you can read, chat and join voice. To use bots and build, ask for a seat in the server's settings, under People."

type Viewer = {
  readonly server?: Pick<ServerView, 'kind'>
  readonly can: (right: ServerRelation) => boolean
}

/** Why somebody may not do something with bots in a server; nothing where they may. */
export function refusedBots({ server, can }: Viewer, right: ServerRelation): string | undefined {
  if (!server || can(right)) return undefined
  return server.kind === 'business' ? CHAT_ONLY : "Your role here doesn't let you do this with bots."
}
