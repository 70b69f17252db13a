import * as stylex from '@stylexjs/stylex'
import { SmallButton } from '#design/button/button.tsx'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { Callout, MwCalloutActions, MwCalloutTitle } from '#design/notices/callout.tsx'
import { typography } from '#design/type/typography.ts'
import { formatClockTime } from '#src/lib/time/format-time.ts'
import { GifPickerItem, GifPickerList } from './gif-picker.tsx'
import { gifStyles } from './gif-picker-styles.ts'
import type { GifProviderId } from './gif-provider.ts'
import type { GifSearch, GifSearchState } from './gif-search.ts'

export const gifProviderNames: Readonly<Record<GifProviderId, string>> = { klipy: 'KLIPY', giphy: 'GIPHY' }
const otherProvider = { klipy: 'giphy', giphy: 'klipy' } as const

type ResultsProps = { readonly state: GifSearchState; readonly search: Pick<GifSearch, 'retry'> }

/** What a search has found, or why it hasn't. */
export function GifResults({ state, search }: ResultsProps) {
  const { shown, popular } = state
  switch (shown.kind) {
    case 'loading':
      return <GifPickerSkeleton />
    case 'ready':
      return (
        <>
          {popular && <h3 className={heading}>Popular now</h3>}
          <GifPickerList>
            {shown.items.map(({ id, title, ...picture }) => (
              <GifPickerItem key={id} value={id} label={title} {...picture} />
            ))}
          </GifPickerList>
          {shown.loadingMore && <GifPickerSkeleton />}
        </>
      )
    case 'empty':
      return (
        <p role="status" className={notice}>
          No GIFs found
        </p>
      )
    case 'limit':
      return (
        <p role="status" className={notice}>
          {limitText(state, shown.backAt)}
        </p>
      )
    case 'unreachable':
      return (
        <Callout variant="destructive">
          <MwCalloutTitle>Couldn't load GIFs</MwCalloutTitle>
          <MwCalloutActions>
            <SmallButton onClick={search.retry}>Try again</SmallButton>
          </MwCalloutActions>
        </Callout>
      )
  }
}

function limitText({ provider, otherLimited }: GifSearchState, backAt: number | undefined): string {
  const end = backAt === undefined ? "It's back within the hour." : `It's back at ${formatClockTime(backAt)}.`
  const other = otherLimited ? '' : ` ${gifProviderNames[otherProvider[provider]]} still works.`
  return `${gifProviderNames[provider]} search is used up for this hour. ${end}${other}`
}

/** As multiples of their width. */
const BLOCK_HEIGHTS = [
  [1.1, 0.8, 1.2, 0.9],
  [0.85, 1.25, 0.8, 1.05],
]

export const GifPickerSkeleton = () => (
  <div aria-hidden="true" {...stylex.props(gifStyles.columns)}>
    {BLOCK_HEIGHTS.map(heights => (
      <div key={heights[0]} {...stylex.props(gifStyles.column)}>
        {heights.map(height => (
          <Skeleton key={height} {...stylex.props(gifStyles.block)} style={{ aspectRatio: 1 / height }} />
        ))}
      </div>
    ))}
  </div>
)

const { className: heading } = stylex.props(typography.compactLabel, gifStyles.heading)
const { className: notice } = stylex.props(typography.body, gifStyles.notice)
