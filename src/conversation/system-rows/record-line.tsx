import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, createContext, type ReactElement, type ReactNode, useContext, useId } from 'react'
import { MwMessageTail } from '#design/steps/line-parts.tsx'
import { LineHead, LinePanel, LineTrigger } from '#design/steps/opening-line.tsx'
import { joinClassNames, mergeClassName } from '#design/styles/class-names.ts'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { styled } from '#design/styles/styled.tsx'
import { colorTokens, cornerTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { textEmphasis } from '#design/type/text-styles.ts'
import { Time } from '#design/type/time.tsx'
import { typography } from '#design/type/typography.ts'
import { renderElement } from '#kit/core/react/render-element.ts'
import { CollapsibleRoot } from '#kit/overlays/collapsible/collapsible-parts.ts'

const PlainContext = createContext(false)

type RecordLineProps = ComponentProps<typeof CollapsibleRoot> & {
  /** It has nothing to open. */
  readonly plain?: boolean
}

/** A sentence about something that happened. A press on it opens the details. */
export const RecordLine = ({ plain = false, className, ...rest }: RecordLineProps) => (
  <PlainContext value={plain}>
    <CollapsibleRoot {...rest} className={mergeClassName(line, className)} />
  </PlainContext>
)

type SentenceProps = ComponentProps<'span'> & {
  /** Read out behind the sentence. */
  readonly time?: string
}

export function RecordSentence({ time, className, ...rest }: SentenceProps) {
  const isPlain = useContext(PlainContext)
  const id = useId()
  const sentence = <span {...rest} id={`${id}-sentence`} className={joinClassNames(sentenceLook, className)} />
  if (isPlain) return <div className={row}>{sentence}</div>
  return (
    <LineHead className={row}>
      {sentence}
      {time && (
        <span id={`${id}-time`} {...stylex.props(styles.time)}>
          , {time}
        </span>
      )}
      <MwMessageTail>
        <LineTrigger labelId={time ? `${id}-sentence ${id}-time` : `${id}-sentence`} />
      </MwMessageTail>
    </LineHead>
  )
}

type ActorProps = ComponentProps<'span'> & {
  /** Takes its place, such as a link to whoever it is. */
  readonly render?: ReactElement
}

export const RecordActor = ({ render, className, ...rest }: ActorProps) =>
  renderElement('span', { ...rest, className: joinClassNames(render ? actorLink : actor, className) }, render, {})

export const RecordText = styled('span', () => stylex.props(styles.muted))

/** A fact behind the sentence. */
export const RecordMeta = ({ className, children, ...rest }: ComponentProps<'span'>) => (
  <span {...rest} className={joinClassNames(meta, className)}>
    <span aria-hidden="true"> ·</span> {children}
  </span>
)

export const RecordDetail = ({ children }: { readonly children?: ReactNode }) => (
  <LinePanel hiddenUntilFound>
    <div className={detail}>{children}</div>
  </LinePanel>
)

export const RecordTime = (props: ComponentProps<typeof Time>) => <Time {...props} />

export const RecordList = styled('ul', () => stylex.props(styles.list), { role: 'list' })

export const RecordListItem = (props: ComponentProps<'li'>) => <li {...props} />

const HOVERED = ':is(:hover, [data-preview~="hover"])'

const styles = stylex.create({
  line: { display: 'flex', flexDirection: 'column', minWidth: 0 },
  row: { minWidth: 0, paddingBlock: spaceTokens.size0_5, position: 'relative' },
  sentence: { color: colorTokens.textMuted, minWidth: 0, overflowWrap: 'anywhere' },
  time: { color: colorTokens.textMuted, whiteSpace: 'pre' },
  link: {
    borderRadius: cornerTokens.cornerSmall,
    textDecoration: { default: 'none', [HOVERED]: 'underline from-font' },
  },
  muted: { color: colorTokens.textMuted },
  meta: { color: colorTokens.textMuted, whiteSpace: 'nowrap' },
  detail: {
    color: colorTokens.textMuted,
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size1,
    overflowWrap: 'anywhere',
    paddingBlock: spaceTokens.size1,
    whiteSpace: 'pre-line',
  },
  list: { display: 'flex', flexDirection: 'column', listStyle: 'none', margin: 0, padding: 0 },
})

const { className: line } = stylex.props(styles.line)
const { className: row } = stylex.props(typography.metadata, styles.row)
const { className: sentenceLook } = stylex.props(styles.sentence)
const { className: actor } = stylex.props(textEmphasis)
const { className: actorLink } = stylex.props(textEmphasis, focusStyles.ring, styles.link)
const { className: meta } = stylex.props(styles.meta)
const { className: detail } = stylex.props(typography.metadata, styles.detail)
