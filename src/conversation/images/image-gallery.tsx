import { type ComponentProps, createContext, type ReactNode, useContext, useState } from 'react'
import { DialogRoot, DialogTrigger } from '#kit/overlays/dialog/dialog-parts.tsx'
import type { ImageStepDetails } from './image-step.ts'

export type GalleryImage = { readonly src: string; readonly alt: string; readonly name?: string }

type Gallery = {
  readonly images: readonly GalleryImage[]
  readonly index: number
  readonly setIndex: (index: number, details: ImageStepDetails) => void
}

export const GalleryContext = createContext<Gallery | undefined>(undefined)

type ImageGalleryProps = ComponentProps<typeof DialogRoot> & {
  readonly images: readonly GalleryImage[]
  readonly index?: number
  readonly defaultIndex?: number
  readonly onIndexChange?: (index: number, details: ImageStepDetails) => void
  readonly children?: ReactNode
}

/** Pictures that belong together, and the dialog that shows one of them large. */
export function ImageGallery(props: ImageGalleryProps) {
  const { images, index: given, defaultIndex = 0, onIndexChange, children, ...dialog } = props
  const [own, setOwn] = useState(defaultIndex)
  const index = Math.max(0, Math.min(given ?? own, images.length - 1))
  const setIndex = (next: number, details: ImageStepDetails) => {
    if (given === undefined) setOwn(next)
    onIndexChange?.(next, details)
  }
  return (
    <GalleryContext value={{ images, index, setIndex }}>
      <DialogRoot {...dialog}>{children}</DialogRoot>
    </GalleryContext>
  )
}

type ImageGalleryTriggerProps = ComponentProps<typeof DialogTrigger> & { readonly index: number }

/** Opens the gallery at one of its pictures. */
export function ImageGalleryTrigger({ index, onClick, ...rest }: ImageGalleryTriggerProps) {
  const gallery = useContext(GalleryContext)
  return (
    <DialogTrigger
      {...rest}
      onClick={event => {
        gallery?.setIndex(index, { reason: 'trigger-press' })
        onClick?.(event)
      }}
    />
  )
}
