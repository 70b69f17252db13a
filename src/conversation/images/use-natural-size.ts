import { useEffect, useState } from 'react'
import type { GalleryImage } from './image-gallery.tsx'
import type { Size } from './image-viewer-geometry.ts'

/** Loads a gallery's pictures ahead, and gives the size of the one at this address once it is known. */
export function useNaturalSize(images: readonly GalleryImage[], src: string): Size | undefined {
  const [sizes, setSizes] = useState<ReadonlyMap<string, Size>>(new Map())
  const addresses = images.map(image => image.src).join('\n')
  useEffect(() => {
    const pictures = addresses.split('\n').map(address => {
      const picture = new Image()
      picture.onload = () => {
        const { naturalWidth: width, naturalHeight: height } = picture
        if (width && height) setSizes(known => new Map(known).set(address, { width, height }))
      }
      picture.fetchPriority = 'high'
      picture.src = address
      return picture
    })
    return () => {
      for (const picture of pictures) picture.onload = null
    }
  }, [addresses])
  return sizes.get(src)
}
