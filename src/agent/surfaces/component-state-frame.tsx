import type { ReactNode } from 'react'
import { MwButtonSpinner } from '#design/button/button-spinner.tsx'
import { SmallButton } from '#design/button/button.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { Callout, MwCalloutActions, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'
import { Empty, MwEmptyDescription, MwEmptyHeader, MwEmptyTitle } from '#design/notices/empty.tsx'
import { Caption } from '#design/type/text.tsx'
import type { PartName } from './catalog/parts-catalog.ts'
import { PartSkeleton } from './part-skeleton.tsx'
import type { ComponentState } from './surface-host.ts'

type Props = {
  readonly state: ComponentState
  readonly label: string
  readonly part: PartName
  readonly columns: readonly unknown[]
  readonly onRetry: (() => unknown) | undefined
  readonly children: ReactNode
}

/** Says around a component how its data are doing, and keeps the last reading in view. */
export function ComponentStateFrame({ state, label, part, columns, onRetry, children }: Props) {
  const { loading, hasData, error, idle, retryable = true } = state
  const body = () => {
    if (hasData) return children
    if (loading) return <PartSkeleton part={part} columns={columns} />
    if (error) return null
    return idle ? <Idle label={label}>{idle}</Idle> : children
  }
  return (
    <MwStack gap="pair" role="group" aria-busy={loading} aria-label={label}>
      {loading && (
        <Caption as="p" role="status">
          {`${hasData ? 'Refreshing' : 'Loading'} ${label}…`}
        </Caption>
      )}
      {error && (
        <Callout variant="destructive" role="alert">
          <MwCalloutTitle>{`Couldn’t ${hasData ? 'refresh' : 'load'} ${label}`}</MwCalloutTitle>
          <MwCalloutDescription>{hasData ? `${error} The last reading is kept.` : error}</MwCalloutDescription>
          {onRetry && retryable && (
            <MwCalloutActions>
              <SmallButton aria-label={`Retry ${label}`} onClick={onRetry}>
                <MwButtonSpinner />
                Retry
              </SmallButton>
            </MwCalloutActions>
          )}
        </Callout>
      )}
      {body()}
    </MwStack>
  )
}

const Idle = ({ label, children }: { readonly label: string; readonly children: string }) => (
  <Empty>
    <MwEmptyHeader>
      <MwEmptyTitle>{label}</MwEmptyTitle>
      <MwEmptyDescription>{children}</MwEmptyDescription>
    </MwEmptyHeader>
  </Empty>
)
