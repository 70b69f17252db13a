import { serverPlaceId } from '#src/backend/backend.ts'
import { uploadFile } from '#src/backend/uploads/upload-file.ts'

/** Stores a picture for whoever is in the server, and answers its key. */
export async function uploadServerPicture(serverId: string, file: File): Promise<string> {
  // A file's name says little about what is in it.
  const picture = await createImageBitmap(file).catch(() => undefined)
  if (!picture) throw new Error(`${file.name} isn't a picture.`)
  picture.close()
  const stored = await uploadFile(file, () => {}, undefined, { placeId: serverPlaceId(serverId) })
  return stored.slice(0, stored.indexOf('/'))
}
