/** Whom a message's row names: a link when their address is known, quiet text when not. */
export type RowActor = { readonly name: string } & ({ readonly href: string } | { readonly quiet: true })

export const rowActor = (name: string, href: string | undefined): RowActor =>
  href === undefined ? { name, quiet: true } : { name, href }

/** The ids of messages that are answers, and of those that got one. */
export type AnswerSets = { readonly answers: ReadonlySet<string>; readonly answered: ReadonlySet<string> }
export const NO_ANSWERS: AnswerSets = { answers: new Set(), answered: new Set() }

/** Its words stay on one line. */
export const answerState = (hasAnswer: boolean): string | undefined =>
  hasAnswer ? undefined : 'No\u{a0}answer\u{a0}yet'
