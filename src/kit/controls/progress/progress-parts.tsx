import type { ComponentProps } from 'react'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import { meter } from './meter.ts'
import { progress } from './progress.ts'

const tags = { root: 'div', track: 'div', indicator: 'div', label: 'span', value: 'span' } as const
const progressParts = bindParts(progress, tags)
const meterParts = bindParts(meter, tags)

export const ProgressRoot = progressParts.Root
export const ProgressTrack = progressParts.Track
export const ProgressIndicator = progressParts.Indicator
export const ProgressLabel = progressParts.Label

/** The value as text, unless it has children. */
export const ProgressValue = ({
  children = ({ text }) => text,
  ...props
}: ComponentProps<typeof progressParts.Value>) => <progressParts.Value {...props}>{children}</progressParts.Value>

export const MeterRoot = meterParts.Root
export const MeterTrack = meterParts.Track
export const MeterIndicator = meterParts.Indicator
export const MeterLabel = meterParts.Label

/** The value as text, unless it has children. */
export const MeterValue = ({ children = ({ text }) => text, ...props }: ComponentProps<typeof meterParts.Value>) => (
  <meterParts.Value {...props}>{children}</meterParts.Value>
)
