import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, createContext, type ReactNode, useContext, useId } from 'react'
import { CollapsibleRoot } from '#kit/overlays/collapsible/collapsible-parts.ts'
import { joinClassNames, mergeClassName } from '../styles/class-names.ts'
import { styled } from '../styles/styled.tsx'
import { textEmphasis } from '../type/text-styles.ts'
import { Time } from '../type/time.tsx'
import { typography } from '../type/typography.ts'
import { fold } from './fold-line-styles.ts'
import { MwMessageTail, mwMessageLineMarker } from './line-parts.tsx'
import { LineHead, LinePanel, LineTrigger } from './opening-line.tsx'

const PlainContext = createContext(false)

type FoldLineProps = ComponentProps<typeof CollapsibleRoot> & {
  /** It has nothing to open. */
  readonly plain?: boolean
}

/** A line that opens to show more. */
export const MwMessageFoldLine = ({ plain = false, className, ...rest }: FoldLineProps) => (
  <PlainContext value={plain}>
    {plain ? (
      <div {...(rest as ComponentProps<'div'>)} className={joinClassNames(line, className as string)} />
    ) : (
      <CollapsibleRoot {...rest} className={mergeClassName(line, className)} />
    )}
  </PlainContext>
)

type HeaderProps = Omit<ComponentProps<typeof LineTrigger>, 'labelId' | 'className'> & {
  readonly className?: string
  readonly children?: ReactNode
}

/** What is always seen of a line. */
export function MwMessageFoldLineHeader({ className, children, ...rest }: HeaderProps) {
  const isPlain = useContext(PlainContext)
  const labelId = `${useId()}-line`
  if (isPlain)
    return (
      <div {...(rest as ComponentProps<'div'>)} className={joinClassNames(plainHeader, className)}>
        {children}
      </div>
    )
  return (
    <LineHead className={joinClassNames(header, className)}>
      <span id={labelId} className={headerText}>
        {children}
        <MwMessageTail>
          <LineTrigger {...rest} labelId={labelId} />
        </MwMessageTail>
      </span>
    </LineHead>
  )
}

/** An icon in the gutter of its line, whose texts make room for it. */
export const MwMessageFoldLineMark = styled('span', () => stylex.props(fold.mark), { 'data-slot': 'fold-line-mark' })

export const MwMessageFoldLineText = styled('span', () => stylex.props(fold.wrapping))

export const MwMessageFoldLineStrong = styled('span', () => stylex.props(textEmphasis))

export const MwMessageFoldLineTime = ({ className, ...rest }: ComponentProps<typeof Time>) => (
  <MwMessageTail>
    <Time {...rest} className={joinClassNames(time, className)} />
  </MwMessageTail>
)

/** What a line opens to show. */
export const MwMessageCollapsible = ({
  hiddenUntilFound = true,
  children,
  ...rest
}: ComponentProps<typeof LinePanel>) => (
  <LinePanel {...rest} hiddenUntilFound={hiddenUntilFound}>
    <div className={content}>{children}</div>
  </LinePanel>
)

const { className: line } = stylex.props(fold.line)
const { className: plainHeader } = stylex.props(typography.metadata, fold.header, fold.text)
const { className: header } = stylex.props(typography.metadata, fold.header)
const { className: headerText } = stylex.props(fold.text, mwMessageLineMarker)
const { className: time } = stylex.props(fold.time)
const { className: content } = stylex.props(typography.metadata, fold.content)
