import { cropToFile } from '#kit/image-cropper/crop-file.ts'
import { serverPlaceId } from '#src/backend/backend.ts'
import { uploadFile } from '#src/backend/uploads/upload-file.ts'

/**
 * How a GIF, WebP, PNG or AVIF begins that holds more than one picture. Drawn anew it would stand still. The length beside
 * the letters tells them from a photo's notes.
 */
const MOVES = /^GIF|ANIM[^\0]\0{3}|\0{3}[^\0]acTL|^.{4}ftypavis/s
const START_BYTES = 65_536
/** More than any screen shows of it. */
const MAX_WIDTH = 2048

/** Stores a picture for whoever is in the server, and answers its key. */
export async function uploadServerPicture(serverId: string, file: File): Promise<string> {
  // A file's name says little about what is in it.
  const picture = await createImageBitmap(file).catch(() => undefined)
  if (!picture) throw new Error(`${file.name} isn't a picture.`)
  // A photo says where it was taken, and strangers see the pictures of a public server. Drawn anew it doesn't.
  const { width, height } = picture
  const whole = { x: 0, y: 0, width, height, rotation: 0, flipX: false, flipY: false }
  const { type, name } = file
  const drawn = { type, name, quality: 0.92, width: Math.min(width, MAX_WIDTH) }
  const moves = MOVES.test(await file.slice(0, START_BYTES).text())
  const shown = moves ? file : await cropToFile(picture, whole, drawn)
  picture.close()
  const stored = await uploadFile(shown, () => {}, undefined, { placeId: serverPlaceId(serverId) })
  return stored.slice(0, stored.indexOf('/'))
}
