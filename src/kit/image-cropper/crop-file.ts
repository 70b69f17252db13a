import { type CropRect, type Size, turnedSize } from './crop-geometry.ts'

/** An address, a file, an image element, or anything else that a canvas can draw. */
export type CropSource = string | Blob | Drawable
type Drawable = HTMLImageElement | HTMLCanvasElement | OffscreenCanvas | ImageBitmap

export type CropFileOptions = {
  readonly type?: string
  readonly quality?: number
  /** The size of the new picture; a side that isn't given follows from the crop's. */
  readonly width?: number
  readonly height?: number
  readonly shape?: 'rectangle' | 'circle'
  readonly name?: string
}
type Context = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D
type Draw = (context: Context) => void

const EXTENSIONS: ReadonlyMap<string, string> = new Map([
  ['image/jpeg', 'jpg'],
  ['image/png', 'png'],
  ['image/webp', 'webp'],
])

/** Writes the cropped part of a picture into a file of its own. */
export async function cropToFile(source: CropSource, crop: CropRect, options: CropFileOptions = {}): Promise<File> {
  if (!(crop.width > 0 && crop.height > 0)) throw new RangeError('A crop needs a width and a height above 0.')
  const { type = 'image/png', quality, shape } = options
  const picture = await loadImageSource(source)
  try {
    const size = outputSize(crop, options)
    const draw: Draw = context => drawCrop(context, picture, crop, size, shape === 'circle')
    const blob = await encodeCanvas(size, draw, type, quality)
    // An encoder that doesn't know the type writes another one.
    return new File([blob], options.name ?? cropFileName(source, blob.type), { type: blob.type })
  } finally {
    if (source instanceof Blob && picture instanceof ImageBitmap) picture.close()
  }
}

async function loadImageSource(source: CropSource): Promise<Drawable> {
  if (source instanceof Blob) return await createImageBitmap(source)
  if (typeof source === 'string') {
    const image = new Image()
    image.crossOrigin = 'anonymous'
    image.src = source
    await image.decode()
    return image
  }
  if (source instanceof HTMLImageElement && (!source.complete || source.naturalWidth === 0)) await source.decode()
  return source
}

function outputSize(crop: Size, options: CropFileOptions): Size {
  const ratio = crop.width / crop.height
  const width = options.width ?? (options.height ? options.height * ratio : crop.width)
  const height = options.height ?? width / ratio
  return { width: Math.max(1, Math.round(width)), height: Math.max(1, Math.round(height)) }
}

function cropFileName(source: CropSource, type: string): string {
  const name = source instanceof File ? source.name.replace(/\.[^.]*$/, '') : 'image'
  return `${name}.${EXTENSIONS.get(type) ?? (type.split('/')[1] || 'png')}`
}

function drawCrop(context: Context, picture: Drawable, crop: CropRect, size: Size, isCircle: boolean) {
  const natural = naturalSize(picture)
  const turned = turnedSize(natural, crop.rotation)
  context.imageSmoothingQuality = 'high'
  if (isCircle) {
    const [across, down] = [size.width / 2, size.height / 2]
    context.beginPath()
    context.ellipse(across, down, across, down, 0, 0, 2 * Math.PI)
    context.clip()
  }
  context.scale(size.width / crop.width, size.height / crop.height)
  context.translate(turned.width / 2 - crop.x, turned.height / 2 - crop.y)
  context.scale(crop.flipX ? -1 : 1, crop.flipY ? -1 : 1)
  context.rotate((crop.rotation * Math.PI) / 180)
  context.drawImage(picture, -natural.width / 2, -natural.height / 2)
}

export const naturalSize = (picture: Drawable): Size =>
  picture instanceof HTMLImageElement ? { width: picture.naturalWidth, height: picture.naturalHeight } : picture

async function encodeCanvas(size: Size, draw: Draw, type: string, quality?: number): Promise<Blob> {
  const canvas = new OffscreenCanvas(size.width, size.height)
  const context = canvas.getContext('2d')
  if (!context) throw new Error("The image couldn't be encoded.")
  draw(context)
  return await canvas.convertToBlob({ type, quality })
}
