import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, useContext } from 'react'
import { ButtonRoot, type ButtonRootProps } from '#kit/controls/button/button-root.tsx'
import { entrances } from '../motion/entrances.ts'
import { joinClassNames, mergeClassName } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { styled } from '../styles/styled.tsx'
import { rowMarker } from '../tokens/markers.stylex.ts'
import { Time } from '../type/time.tsx'
import { typography } from '../type/typography.ts'
import {
  InBodyContext,
  InHeaderContext,
  InLabelContext,
  MessageVariantContext,
  type MessageVariant,
} from './message-context.ts'
import { authors, columns, highlights, lists, rows, texts } from './message-styles.ts'

type MessageProps = ComponentProps<'article'> & {
  readonly variant?: MessageVariant
  /** "fading": it was until now. */
  readonly highlighted?: boolean | 'fading'
  /** It follows a row of the same author. */
  readonly continuation?: boolean
  /** It has just been written. */
  readonly arriving?: boolean
}

/** What somebody said: a row of a conversation. */
export function Message(props: MessageProps) {
  const { variant = 'default', highlighted = false, continuation = false, arriving = false, ...others } = props
  const { className, children, ...rest } = others
  const isDefault = variant === 'default'
  const { className: own } = stylex.props(
    typography.conversation,
    rowMarker,
    rows.row,
    isDefault && rows.columns,
    isDefault && continuation && rows.continuation,
    arriving && entrances.rise,
  )
  const highlight = stylex.props(
    highlights.layer,
    !isDefault && highlights.beyond,
    highlighted === true && highlights.shown,
    highlighted === 'fading' && highlights.fading,
  )
  return (
    <article
      tabIndex={-1}
      data-continuation={continuation ? '' : undefined}
      data-variant={isDefault ? undefined : variant}
      {...rest}
      className={joinClassNames(own, className)}
    >
      <span aria-hidden="true" {...highlight} />
      <MessageVariantContext value={variant}>{children}</MessageVariantContext>
    </article>
  )
}

/** The column of the author's picture. */
export const MwMessageAside = styled('span', () => stylex.props(columns.aside))

export function MwMessageBody({ className, ...rest }: ComponentProps<'div'>) {
  const variant = useContext(MessageVariantContext)
  const { className: own } = stylex.props(
    columns.body,
    variant !== 'default' && columns.wide,
    variant === 'own' && columns.atEnd,
  )
  return (
    <InBodyContext value>
      <div {...rest} className={joinClassNames(own, className)} />
    </InBodyContext>
  )
}

/** Text in a bubble. */
export function MwMessageContent({ className, ...rest }: ComponentProps<'div'>) {
  const isOwn = useContext(MessageVariantContext) === 'own'
  const { className: own } = stylex.props(texts.bubble, isOwn && texts.ownBubble)
  return <div {...rest} className={joinClassNames(own, className)} />
}

/** Who wrote it, and when. */
export const MwMessageHeader = ({ className, ...rest }: ComponentProps<'div'>) => (
  <InHeaderContext value>
    <div {...rest} className={joinClassNames(header, className)} />
  </InHeaderContext>
)

/** The first line of what somebody else did. */
export const MwMessageLabel = ({ className, ...rest }: ComponentProps<'div'>) => (
  <InHeaderContext value>
    <InLabelContext value>
      <div {...rest} className={joinClassNames(label, className)} />
    </InLabelContext>
  </InHeaderContext>
)

type AuthorProps = ButtonRootProps & { readonly variant?: 'default' | 'profile' }

/** A name that opens something about its owner. */
export function MwMessageAuthor({ variant = 'default', className, ...rest }: AuthorProps) {
  const isInLabel = useContext(InLabelContext)
  const { className: own } = stylex.props(
    typography[isInLabel ? 'metadata' : variant === 'profile' ? 'itemTitle' : 'label'],
    focusStyles.ring,
    authors.author,
    isInLabel && authors.inLabel,
  )
  return <ButtonRoot {...rest} className={mergeClassName(own, className)} />
}

/** In a header the time stands beside the name; elsewhere below the picture, while the row has the person's attention. */
export function MwMessageTime({ className, ...rest }: ComponentProps<typeof Time>) {
  const isInHeader = useContext(InHeaderContext)
  return <Time {...rest} className={isInHeader ? className : joinClassNames(gutterTime, className)} />
}

type ListProps = ComponentProps<'div'> & { readonly variant?: 'default' | 'labeled' }

export function MwMessageList({ variant = 'default', className, ...rest }: ListProps) {
  const { className: own } = stylex.props(lists.list, lists[variant])
  return <div {...rest} className={joinClassNames(own, className)} />
}

/** Rows that belong together. */
export const MwMessageGroup = styled('div', () => stylex.props(lists.list, lists.group))

const { className: header } = stylex.props(typography.caption, texts.header)
const { className: label } = stylex.props(typography.metadata, texts.label)
const { className: gutterTime } = stylex.props(typography.metadata, columns.time)
