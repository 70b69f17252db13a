import { MwRow } from '#design/layout/stacks.tsx'
import { type GalleryImage, ImageGallery, ImageGalleryTrigger } from './image-gallery.tsx'
import { ImageViewerDialog } from './image-viewer-dialog.tsx'

const pictureOf = (name: string, width: number, height: number, color: string): GalleryImage => ({
  src: `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}"><rect width="100%" height="100%" fill="${color}"/><circle cx="50%" cy="50%" r="20%" fill="#fe9"/></svg>`,
  )}`,
  alt: `The sun, ${name}`,
  name: `${name}.svg`,
})
const small = pictureOf('small', 320, 200, '#7aa')
const large = pictureOf('large', 3200, 1800, '#a7a')

export const examples = {
  pictures: (
    <ImageGallery images={[small, large]}>
      <MwRow gap={2}>
        {[small, large].map(({ src, alt, name }, index) => (
          <ImageGalleryTrigger key={src} index={index} aria-label={`Open ${name}`}>
            <img src={src} alt={alt} height="80" />
          </ImageGalleryTrigger>
        ))}
      </MwRow>
      <ImageViewerDialog aria-label="Message images" />
    </ImageGallery>
  ),
}

const open = (images: readonly GalleryImage[], index = 0) => (
  <ImageGallery images={images} defaultIndex={index} defaultOpen>
    <ImageViewerDialog aria-label="Message images" />
  </ImageGallery>
)

export const coveringExamples = {
  'a small picture': open([small]),
  'a large one of two': open([small, large], 1),
  'one that fails': open([{ src: 'data:image/png,broken', alt: 'Nothing' }, small]),
}
