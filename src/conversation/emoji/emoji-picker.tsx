import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, type ReactElement, Suspense, useState } from 'react'
import { MwPopoverContent } from '#design/overlays/popover.tsx'
import { lateScreen } from '#design/states/late-screen.tsx'
import { PopoverRoot, PopoverTrigger } from '#kit/overlays/popover/popover-parts.tsx'
import type { PickEmoji } from './emoji-choices.tsx'
import { emojiStyles } from './emoji-styles.ts'
import { pushRecentEmoji } from './recent-emoji.ts'

const EmojiChoices = lateScreen(async () => (await import('./emoji-choices.tsx')).EmojiChoices)

type EmojiPickerProps = Pick<ComponentProps<typeof MwPopoverContent>, 'side' | 'align'> & {
  /** Gets an emoji, or the `:name:` of one of the server's own. */
  readonly onPick: (emoji: string) => void
  readonly open?: boolean
  readonly onOpenChange?: (open: boolean) => void
  /** Offers the emoji that were picked last. */
  readonly quick?: boolean
  /** Gives the focus back to what opened it, also after a pick. */
  readonly returnFocus?: boolean
  /** What opens it. */
  readonly children: ReactElement
}

/** Lets a person pick an emoji; with Shift held, several. */
export function EmojiPicker(props: EmojiPickerProps) {
  const { onPick, side = 'top', align = 'end', quick = true, returnFocus = true, children } = props
  const [isOpenHere, setOpenHere] = useState(false)
  const [hasPicked, setPicked] = useState(false)
  const { open = isOpenHere, onOpenChange } = props
  const change = (next: boolean) => {
    if (next) setPicked(false)
    setOpenHere(next)
    onOpenChange?.(next)
  }
  const pick: PickEmoji = (emoji, keepOpen) => {
    pushRecentEmoji(emoji)
    onPick(emoji)
    setPicked(true)
    if (!keepOpen) change(false)
  }
  return (
    <PopoverRoot open={open} onOpenChange={change}>
      <PopoverTrigger render={children} onPointerEnter={() => void EmojiChoices.preload()} />
      <MwPopoverContent
        flush
        side={side}
        align={align}
        aria-label="Pick an emoji"
        finalFocus={hasPicked && !returnFocus ? 'none' : undefined}
        {...stylex.props(styles.content)}
      >
        <Suspense fallback={<div {...stylex.props(emojiStyles.picker)} />}>
          <EmojiChoices quick={quick} pick={pick} />
        </Suspense>
      </MwPopoverContent>
    </PopoverRoot>
  )
}

const styles = stylex.create({
  // The grid with its scroll bar.
  content: { display: 'flex', flexDirection: 'column', width: '21.5rem' },
})
