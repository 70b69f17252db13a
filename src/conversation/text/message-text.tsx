import { type ComponentProps, useContext } from 'react'
import { mentionPatternContext } from './mention-pattern-context.ts'
import { MessageMarkdown } from './message-markdown.tsx'

/** A message's text, with the mentions of the place that it stands in. */
export const MessageText = (props: Omit<ComponentProps<typeof MessageMarkdown>, 'mention'>) => (
  <MessageMarkdown {...props} mention={useContext(mentionPatternContext)} />
)
