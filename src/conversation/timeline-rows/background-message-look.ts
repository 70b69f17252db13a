import {
  type AnswerSets,
  answerState,
  NO_ANSWERS,
  type RowActor,
  rowActor,
} from '#modules/background-message/row-parts.ts'

/** One end of a message between sessions, as its row names it. */
export type NamedParty = {
  readonly kind: 'thread' | 'coordinator'
  readonly id: string
  /** A thread's title, or the name of a coordinator's project. */
  readonly name: string
  readonly project: { readonly id: string; readonly name: string }
}

type Ends = { readonly id: string; readonly from: NamedParty; readonly to: NamedParty }

type Links = {
  /** Nothing where projects can't be opened. */
  readonly projectLink: (projectId: string) => string | undefined
  readonly threadLink: (threadId: string) => string
}

type BackgroundMessageLook = { readonly lead: string; readonly actor: RowActor; readonly state?: string }

/** Who wrote to whom, seen from one project. Nothing when the message is none of its business. */
export function backgroundMessageLook(
  { id, from, to }: Ends,
  projectId: string,
  { projectLink, threadLink }: Links,
  { answers, answered }: AnswerSets = NO_ANSWERS,
): BackgroundMessageLook | undefined {
  const isAnswer = answers.has(id)
  const projectActor = ({ project }: NamedParty) => rowActor(project.name, projectLink(project.id))
  const [isFromHere, isToHere] = [from.project.id === projectId, to.project.id === projectId]
  if (isFromHere && isToHere) {
    return { lead: 'Sent a message to', actor: rowActor(to.name, to.kind === 'thread' ? threadLink(to.id) : undefined) }
  }
  if (isToHere) return { lead: isAnswer ? 'Answer from' : 'Message from', actor: projectActor(from) }
  if (!isFromHere) return undefined
  if (isAnswer) return { lead: 'Answered', actor: projectActor(to) }
  return { lead: 'Sent a message to', actor: projectActor(to), state: answerState(answered.has(id)) }
}
