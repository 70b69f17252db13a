import { cropToFile } from '#kit/image-cropper/crop-file.ts'
import { serverPlaceId } from '#src/backend/backend.ts'
import { uploadFile } from '#src/backend/uploads/upload-file.ts'

/** Stores a picture for whoever is in the server, and answers its key. */
export async function uploadServerPicture(serverId: string, file: File): Promise<string> {
  // A file's name says little about what is in it.
  const picture = await createImageBitmap(file).catch(() => undefined)
  if (!picture) throw new Error(`${file.name} isn't a picture.`)
  // A photo says where it was taken, and strangers see the pictures of a public server. Drawn anew it doesn't.
  const { width, height } = picture
  const whole = { x: 0, y: 0, width, height, rotation: 0, flipX: false, flipY: false }
  const { type, name } = file
  const shown = type === 'image/jpeg' ? await cropToFile(picture, whole, { type, name, quality: 0.92 }) : file
  picture.close()
  const stored = await uploadFile(shown, () => {}, undefined, { placeId: serverPlaceId(serverId) })
  return stored.slice(0, stored.indexOf('/'))
}
