import { memo } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { ComposerToolButton } from '#src/conversation/composer/composer-frame.tsx'
import { EmojiPicker } from '#src/conversation/emoji/emoji-picker.tsx'
import { GifPopover } from '#src/conversation/gifs/gif-popover.tsx'
import type { GifItem, GifProviderId } from '#src/conversation/gifs/gif-provider.ts'
import { gifSearch } from '#src/conversation/gifs/gif-search.ts'
import { hasGifs } from '#src/conversation/gifs/gif-settings.ts'
import { FileButton } from '#src/forms/file-button.tsx'

const ATTACH = 'Attach a file (up to 10 files, 25 MB each)'

// They are drawn apart from the text, so that a key press has little to do.

export const AttachButton = memo(function AttachButton({
  onFiles,
}: {
  readonly onFiles: (files: readonly File[]) => void
}) {
  return (
    <FileButton multiple button={ComposerToolButton} aria-label={ATTACH} title={ATTACH} onFiles={onFiles}>
      <MwIcon name="attach" />
    </FileButton>
  )
})

type PickersProps = {
  readonly gifOpen: boolean
  readonly onGifOpenChange: (open: boolean) => void
  readonly onPickGif: (provider: GifProviderId, gif: GifItem) => void
  readonly onPickEmoji: (emoji: string) => void
}

export const ComposerPickers = memo(function ComposerPickers(props: PickersProps) {
  const { gifOpen, onGifOpenChange, onPickGif, onPickEmoji } = props
  return (
    <>
      {(hasGifs || gifOpen) && (
        <GifPopover
          search={gifSearch()}
          open={gifOpen}
          onOpenChange={onGifOpenChange}
          onPick={onPickGif}
          returnFocus={false}
        >
          <ComposerToolButton aria-label="Add a GIF" title="Add a GIF">
            <MwIcon name="gif" />
          </ComposerToolButton>
        </GifPopover>
      )}
      <EmojiPicker quick={false} returnFocus={false} onPick={onPickEmoji}>
        <ComposerToolButton aria-label="Add an emoji" title="Add an emoji">
          <MwIcon name="emoji" />
        </ComposerToolButton>
      </EmojiPicker>
    </>
  )
})
