import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, type ReactElement, useState, useSyncExternalStore } from 'react'
import { MwSegmentedControlItem, SegmentedControl } from '#design/choices/segmented-control.tsx'
import { MwPopoverContent } from '#design/overlays/popover.tsx'
import { textEmphasis } from '#design/type/text-styles.ts'
import { typography } from '#design/type/typography.ts'
import { PopoverRoot, PopoverTrigger } from '#kit/overlays/popover/popover-parts.tsx'
import { useReducedMotion } from '../files/use-reduced-motion.ts'
import { GifPicker, GifPickerContent, GifPickerSearch } from './gif-picker.tsx'
import { gifStyles } from './gif-picker-styles.ts'
import type { GifItem, GifProviderId } from './gif-provider.ts'
import { gifProviderNames, GifResults } from './gif-results.tsx'
import type { GifSearch } from './gif-search.ts'

type GifPopoverProps = Pick<ComponentProps<typeof MwPopoverContent>, 'side' | 'align'> & {
  readonly search: GifSearch
  readonly onPick: (provider: GifProviderId, gif: GifItem) => void
  /** Whoever opens it so calls the search's `open` as well. */
  readonly open?: boolean
  readonly onOpenChange?: (open: boolean) => void
  /** Gives the focus back to what opened it. */
  readonly returnFocus?: boolean
  /** What opens it. */
  readonly children: ReactElement
}

/** Lets a person find a GIF for the message being written. */
export function GifPopover(props: GifPopoverProps) {
  const { search, onPick, returnFocus = true, side = 'top', align = 'end', children } = props
  const [isOpenHere, setOpenHere] = useState(false)
  const { open = isOpenHere, onOpenChange } = props
  const change = (next: boolean) => {
    setOpenHere(next)
    onOpenChange?.(next)
    if (next) search.open()
    else search.close()
  }
  return (
    <PopoverRoot open={open} onOpenChange={change}>
      <PopoverTrigger render={children} />
      <MwPopoverContent
        flush
        side={side}
        align={align}
        aria-label="Pick a GIF"
        finalFocus={returnFocus ? undefined : 'none'}
        className={popover}
      >
        <Choices
          search={search}
          pick={(provider, gif) => {
            onPick(provider, gif)
            change(false)
          }}
        />
      </MwPopoverContent>
    </PopoverRoot>
  )
}

type ChoicesProps = { readonly search: GifSearch; readonly pick: GifPopoverProps['onPick'] }

function Choices({ search, pick }: ChoicesProps) {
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

const { className: popover } = stylex.props(gifStyles.popover)
const { className: footer } = stylex.props(typography.metadata, gifStyles.footer)
