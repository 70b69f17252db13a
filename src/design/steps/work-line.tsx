import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, type ReactNode, useId } from 'react'
import { CollapsibleRoot } from '#kit/overlays/collapsible/collapsible-parts.ts'
import { LineSlot } from '../layout/line-slot.tsx'
import { joinClassNames, mergeClassName } from '../styles/class-names.ts'
import { typography } from '../type/typography.ts'
import { mwMessageLineMarker, pulsingText } from './line-parts.tsx'
import { LineHead, LinePanel, LineTrigger } from './opening-line.tsx'
import { workLineMarker } from './steps.stylex.ts'
import { work } from './work-line-styles.ts'

export type WorkLineProps = Omit<ComponentProps<typeof CollapsibleRoot>, 'children' | 'className'> & {
  readonly className?: string
  readonly children?: ReactNode
}

type Label = {
  readonly icon: ReactNode
  readonly label: ReactNode
  /** It goes on right now. */
  readonly isActive?: boolean
  /** A long label takes several lines. */
  readonly wraps?: boolean
}

/** A line about a piece of work that opens to show what was done. */
export function OpeningWorkLine(props: WorkLineProps & Label & { readonly chevronBeside?: boolean }) {
  const { icon, label, isActive = false, wraps = false, chevronBeside = false, className, children, ...rest } = props
  const labelId = `${useId()}-label`
  const labelled = stylex.props(
    work.label,
    wraps ? work.wrapping : work.cut,
    !chevronBeside && work.growing,
    isActive && pulsingText,
    mwMessageLineMarker,
  )
  return (
    <CollapsibleRoot {...rest} className={mergeClassName(box, className)}>
      <LineHead className={row}>
        <LineSlot className={slot}>{icon}</LineSlot>
        <span id={labelId} {...labelled}>
          {label}
        </span>
        <LineSlot className={slot}>
          <LineTrigger labelId={labelId} />
        </LineSlot>
      </LineHead>
      <LinePanel hiddenUntilFound>{children}</LinePanel>
    </CollapsibleRoot>
  )
}

/** The same line with nothing to open. It ignores what is only about opening. */
export function PlainWorkLine(props: WorkLineProps & Label) {
  const { icon, label, isActive = false, wraps = false, className, ...others } = props
  const rest: ComponentProps<'p'> = Object.fromEntries(Object.entries(others).filter(([name]) => !OPENING.has(name)))
  const labelled = stylex.props(work.label, wraps ? work.wrapping : work.cut, isActive && pulsingText)
  return (
    <p {...rest} className={joinClassNames(plain, className)}>
      <LineSlot className={slot}>{icon}</LineSlot>
      <span {...labelled}>{label}</span>
    </p>
  )
}

const OPENING: ReadonlySet<string> = new Set(['open', 'defaultOpen', 'onOpenChange', 'disabled', 'render', 'children'])

/** Whether there is something to open for. */
export const hasContent = (children: ReactNode) =>
  children !== undefined && children !== null && children !== false && children !== ''

const { className: box } = stylex.props(work.box, workLineMarker)
const { className: row } = stylex.props(typography.metadata, work.row)
const { className: plain } = stylex.props(typography.metadata, work.box, work.row, work.plain)
const { className: slot } = stylex.props(work.slot)
