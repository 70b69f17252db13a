import * as stylex from '@stylexjs/stylex'
import { useSyncExternalStore } from 'react'
import { MwSegmentedControlItem, SegmentedControl } from '#design/choices/segmented-control.tsx'
import { textEmphasis } from '#design/type/text-styles.ts'
import { typography } from '#design/type/typography.ts'
import { useReducedMotion } from '../files/use-reduced-motion.ts'
import { GifPicker, GifPickerContent, GifPickerSearch } from './gif-picker.tsx'
import { gifStyles } from './gif-picker-styles.ts'
import type { GifItem, GifProviderId } from './gif-provider.ts'
import { gifProviderNames, GifResults } from './gif-results.tsx'
import type { GifSearch } from './gif-search.ts'

type GifChoicesProps = {
  readonly search: GifSearch
  readonly pick: (provider: GifProviderId, gif: GifItem) => void
}

/** The GIFs that were found, the search for them, and who is asked. */
export function GifChoices({ search, pick }: GifChoicesProps) {
  const state = useSyncExternalStore(search.subscribe, search.snapshot)
  const { provider, word, shown } = state
  const reduceMotion = useReducedMotion()
  const select = (value: string) => {
    const gif = shown.kind === 'ready' ? shown.items.find(({ id }) => id === value) : undefined
    if (gif) pick(provider, gif)
  }
  return (
    <GifPicker onGifSelect={select} reduceMotion={reduceMotion} {...stylex.props(gifStyles.picker)}>
      <GifPickerSearch
        autoFocus
        value={word}
        onValueChange={search.type}
        placeholder={search.providers.find(({ id }) => id === provider)?.placeholder}
      />
      <GifPickerContent onEndReached={search.more}>
        <GifResults state={state} search={search} />
      </GifPickerContent>
      <div className={footer}>
        <SegmentedControl
          size="small"
          followHover
          aria-label="GIFs from"
          value={provider}
          onValueChange={value => {
            const chosen = search.providers.find(({ id }) => id === value)
            if (chosen) search.switchTo(chosen.id)
          }}
        >
          {search.providers.map(({ id }) => (
            <MwSegmentedControlItem key={id} value={id}>
              {gifProviderNames[id]}
            </MwSegmentedControlItem>
          ))}
        </SegmentedControl>
        <span>
          Powered by <b {...stylex.props(textEmphasis)}>{gifProviderNames[provider]}</b>
        </span>
      </div>
    </GifPicker>
  )
}

const { className: footer } = stylex.props(typography.metadata, gifStyles.footer)
