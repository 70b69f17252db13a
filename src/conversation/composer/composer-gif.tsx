import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { dimensionTokens } from '#design/tokens/tokens.stylex.ts'
import { FileItemAction } from '../files/file-item.tsx'
import { Picture } from '../files/picture.tsx'

type ComposerGifProps = Omit<ComponentProps<typeof Picture>, 'label' | 'children'> & {
  readonly title: string
  readonly onRemove: () => void
}

/** The GIF that goes with the message. */
export const ComposerGif = ({ title, onRemove, ...picture }: ComposerGifProps) => (
  <Picture {...picture} label={title ? `GIF, ${title}` : 'GIF'} {...stylex.props(styles.gif)}>
    <FileItemAction aria-label="Remove GIF" title="Remove GIF" onClick={onRemove}>
      <MwIcon name="close" size="small" />
    </FileItemAction>
  </Picture>
)

const styles = stylex.create({
  gif: { flexShrink: 0, height: dimensionTokens.heightAttachmentPreview, maxWidth: '100%' },
})
