import { type ReactElement, type ReactNode } from 'react'
import { AskOutcome } from './ask-outcome.tsx'
import { ButtonsAsk, ListAsk } from './open-ask.tsx'
import { LoadingAsk } from './loading-ask.tsx'
import { useEndedHere } from './use-ended-here.ts'

export type AskCardProps = {
  readonly state?: 'waiting' | 'loading' | 'failed' | 'answered' | 'withdrawn'
  /** Who asks. */
  readonly asker: string
  /** A link, for the asker's name. */
  readonly askerRender?: ReactElement
  readonly title?: string
  readonly byline?: string
  readonly request?: string
  readonly reason?: string
  readonly options: readonly AskChoice[]
  /** Why this person can't answer. */
  readonly blocked?: string
  /** What it gives is waited for; when that fails, the card says so and stays open. */
  readonly onAnswer?: (value: string) => unknown
  /** Several options can be picked. They are sent together. */
  readonly multiple?: boolean
  readonly onAnswerMany?: (values: readonly string[]) => unknown
  readonly layout?: 'buttons' | 'list'
  readonly footer?: ReactNode
  /** Digits pick options. */
  readonly answerKeys?: boolean
  // Only in a list.
  /** Stands above the request. */
  readonly source?: ReactNode
  readonly textAnswer?: TextAnswer
  readonly onSkip?: () => unknown
  readonly loadingLabel?: string
  readonly error?: string
  readonly answer?: { readonly by: string; readonly value: string; readonly at?: string }
  /** Takes the place of the sentence that tells how it ended. */
  readonly outcome?: ReactNode
}

export type AskChoice = {
  readonly value: string
  readonly label: string
  readonly recommended?: boolean
  readonly disabled?: boolean
  /** What comes of it, in a few words. */
  readonly consequence?: string
  /** What an agent must have agreed to by a person. */
  readonly confirm?: string
  /** It can't be picked together with others. */
  readonly alone?: boolean
}

/** Another way to answer: in one's own words. */
export type TextAnswer = {
  readonly label: string
  readonly placeholder?: string
  /** False keeps the text in the field. */
  readonly onSubmit: (text: string) => unknown
}

/** A question that waits for a person, or how it ended. */
export function AskCard(props: AskCardProps) {
  const { state = 'waiting', layout = 'buttons', loadingLabel = 'Loading an ask' } = props
  const isNews = useEndedHere(state === 'waiting')
  if (state === 'loading') return <LoadingAsk label={loadingLabel} />
  if (state === 'answered' || state === 'withdrawn') return <AskOutcome {...props} state={state} isNews={isNews} />
  return layout === 'list' ? <ListAsk {...props} /> : <ButtonsAsk {...props} />
}
