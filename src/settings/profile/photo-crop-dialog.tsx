import * as stylex from '@stylexjs/stylex'
import { useState } from 'react'
import { Button, OutlineButton } from '#design/button/button.tsx'
import { MwButtonSpinner } from '#design/button/button-spinner.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { DialogHeading, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { colorTokens, cornerTokens } from '#design/tokens/tokens.stylex.ts'
import type { CropRect } from '#kit/image-cropper/crop-geometry.ts'
import { cropToFile } from '#kit/image-cropper/crop-file.ts'
import {
  ImageCropperImage,
  ImageCropperRoot,
  ImageCropperRotate,
  ImageCropperSelection,
  ImageCropperViewport,
  ImageCropperZoom,
} from '#kit/image-cropper/image-cropper-parts.tsx'
import { FormError } from '#src/forms/form-notes.tsx'
import { useBusy } from '#src/forms/use-busy.ts'

const PHOTO_PX = 512
const MAX_ZOOM = 4

type PhotoCropDialogProps = {
  readonly src: string
  readonly name?: string
  readonly onCrop: (file: File) => void
  readonly onClose: () => void
}

/** Chooses the part of a picture that becomes the person's photo. The circle is only the frame: the whole square is kept. */
export function PhotoCropDialog({ src, name = 'avatar', onCrop, onClose }: PhotoCropDialogProps) {
  const [crop, setCrop] = useState<CropRect | null>(null)
  const [isBroken, setBroken] = useState(false)
  const [hasFailed, setFailed] = useState(false)
  const [isSaving, save] = useBusy(async () => {
    if (!crop) return
    setFailed(false)
    const file = await cropToFile(src, crop, { width: PHOTO_PX, name: `${name}.png` }).catch(() => undefined)
    if (file) onCrop(file)
    else setFailed(true)
  })
  return (
    <OpenDialog onClose={onClose}>
      <DialogHeading title="Frame your photo">
        Drag the picture to move it. Scroll or use the slider to zoom.
      </DialogHeading>
      <ImageCropperRoot
        src={src}
        aria-label="Profile photo"
        mode="frame"
        shape="circle"
        aspectRatio={1}
        maxZoom={MAX_ZOOM}
        disabled={isSaving}
        onCropChange={next => setCrop(next)}
      >
        <MwStack gap={4}>
          <ImageCropperViewport {...stylex.props(styles.viewport)}>
            <ImageCropperImage alt="The picture you picked" onError={() => setBroken(true)} />
            <ImageCropperSelection {...stylex.props(styles.frame)} />
          </ImageCropperViewport>
          <MwRow wrap={false} gap={2}>
            <MwIcon name="zoomOut" />
            <ImageCropperZoom {...stylex.props(styles.zoom)} />
            <MwIcon name="zoomIn" />
            <ImageCropperRotate render={<IconButton icon="rotate" aria-label="Turn" title="Turn" />} />
          </MwRow>
        </MwStack>
      </ImageCropperRoot>
      <FormError>
        {(isBroken && "That picture didn't load. Try another one.") ||
          (hasFailed && "That picture couldn't be cropped. Try another one.")}
      </FormError>
      <MwDialogFooter>
        <OutlineButton onClick={onClose}>Cancel</OutlineButton>
        <Button disabled={isSaving} aria-busy={isSaving} onClick={() => void save()}>
          <MwButtonSpinner />
          Save photo
        </Button>
      </MwDialogFooter>
    </OpenDialog>
  )
}

const styles = stylex.create({
  viewport: {
    aspectRatio: 1,
    backgroundColor: colorTokens.backgroundNeutralTint,
    borderRadius: cornerTokens.cornerLarge,
    width: '100%',
  },
  /** What lies outside of it stays in sight, but dim. */
  frame: {
    borderRadius: cornerTokens.cornerFull,
    boxShadow: '0 0 0 100vmax rgb(0 0 0 / 45%)',
    outlineColor: 'white',
    outlineStyle: 'solid',
    outlineWidth: '2px',
  },
  zoom: { accentColor: colorTokens.backgroundAccent, flexGrow: 1, minWidth: 0 },
})
