type SlashCommand = {
  readonly usage: string
  readonly hint: string
  /** With a space at its end something is to be typed after it; others run at once. */
  readonly insert: string
}

export const slashCommands: readonly SlashCommand[] = [
  { usage: '/bot', hint: 'Set up a bot that stays, by chatting with a setup bot', insert: '/bot' },
  { usage: '/bot <job>', hint: 'Start a quick bot for one job', insert: '/bot ' },
  { usage: '/bot fast <job>', hint: 'A bot that answers quickly', insert: '/bot fast ' },
  { usage: '/bot expert <job>', hint: 'A bot that thinks longest, for hard builds', insert: '/bot expert ' },
  { usage: '/poll', hint: 'Start a poll people vote on by clicking', insert: '/poll' },
  { usage: '/gif', hint: 'Find a GIF to send', insert: '/gif' },
  { usage: '/gif <search>', hint: 'Find a GIF for a search', insert: '/gif ' },
  { usage: '/catchup', hint: 'Summarize the recent conversation, just for you', insert: '/catchup' },
  { usage: '/brief', hint: "What's going on in this server, as bots see it, just for you", insert: '/brief' },
  { usage: '/brief refresh', hint: "Rewrite the server brief from what's new", insert: '/brief refresh' },
]
