import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, type ReactElement, Suspense, useState } from 'react'
import { MwPopoverContent } from '#design/overlays/popover.tsx'
import { lateScreen } from '#design/states/late-screen.tsx'
import { PopoverRoot, PopoverTrigger } from '#kit/overlays/popover/popover-parts.tsx'
import { gifStyles } from './gif-picker-styles.ts'
import type { GifItem, GifProviderId } from './gif-provider.ts'
import type { GifSearch } from './gif-search.ts'

const GifChoices = lateScreen(async () => (await import('./gif-choices.tsx')).GifChoices)

type GifPopoverProps = Pick<ComponentProps<typeof MwPopoverContent>, 'side' | 'align'> & {
  readonly search: GifSearch
  readonly onPick: (provider: GifProviderId, gif: GifItem) => void
  /** Whoever opens it so calls the search's `open` as well. */
  readonly open?: boolean
  readonly onOpenChange?: (open: boolean) => void
  /** Gives the focus back to what opened it, also after a pick. */
  readonly returnFocus?: boolean
  /** What opens it. */
  readonly children: ReactElement
}

/** Lets a person find a GIF for the message being written. */
export function GifPopover(props: GifPopoverProps) {
  const { search, onPick, returnFocus = true, side = 'top', align = 'end', children } = props
  const [isOpenHere, setOpenHere] = useState(false)
  const [hasPicked, setPicked] = useState(false)
  const { open = isOpenHere, onOpenChange } = props
  const change = (next: boolean) => {
    if (next) setPicked(false)
    setOpenHere(next)
    onOpenChange?.(next)
    if (next) search.open()
    else search.close()
  }
  return (
    <PopoverRoot open={open} onOpenChange={change}>
      <PopoverTrigger render={children} onPointerEnter={() => void GifChoices.preload()} />
      <MwPopoverContent
        flush
        side={side}
        align={align}
        aria-label="Pick a GIF"
        finalFocus={hasPicked && !returnFocus ? 'none' : undefined}
        className={popover}
      >
        <Suspense>
          <GifChoices
            search={search}
            pick={(provider, gif) => {
              onPick(provider, gif)
              setPicked(true)
              change(false)
            }}
          />
        </Suspense>
      </MwPopoverContent>
    </PopoverRoot>
  )
}

const { className: popover } = stylex.props(gifStyles.popover)
