import type { ReactNode } from 'react'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MutedText } from '#design/type/text.tsx'
import { OpsFigure, OpsPanel } from '../parts/ops-panel.tsx'

type FlagPanelProps = {
  readonly title: string
  readonly subtitle: string
  readonly tag: string
  readonly caption: string
  readonly value: string
  readonly explanation: string
  readonly controlCaption: string
  /** Moves the flag that bounds the figure. */
  readonly control: ReactNode
  readonly children: ReactNode
}

/** A figure beside the flag that bounds it. */
export const FlagPanel = ({ title, subtitle, tag, controlCaption, control, children, ...figure }: FlagPanelProps) => (
  <OpsPanel title={title} subtitle={subtitle} tag={tag}>
    <MwRow justify="between" align="end" gap={3}>
      <OpsFigure {...figure} />
      <MwStack gap={1} align="end">
        <MutedText>{controlCaption}</MutedText>
        {control}
      </MwStack>
    </MwRow>
    {children}
  </OpsPanel>
)
