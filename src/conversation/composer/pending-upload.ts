export type UploadState = 'uploading' | 'done' | 'error'

/** A file that goes with a message which isn't sent yet. */
export type PendingUpload = {
  readonly id: string
  /** The place that it was added to. */
  readonly channelId?: string
  /** What the uploader gave for it; empty until then. */
  readonly key: string
  /** After a start only what is known of it. */
  readonly file: File | Pick<File, 'name' | 'type' | 'size'>
  /** The address of the picture that it is, for this page. */
  readonly preview?: string
  readonly width?: number
  readonly height?: number
  /** From 0 to 1. */
  readonly progress: number
  readonly state: UploadState
  readonly error?: string
}

/** Sends a file, and gives what messages store of it. */
export type Uploader = (file: File, onProgress: (sent: number) => void, signal: AbortSignal) => Promise<string>

/** The key ends at the first slash; the file's name, which follows, may have more of them. */
export function readUploadKey(uploaded: string) {
  const [key = '', ...name] = uploaded.split('/')
  return { key, name: name.join('/') }
}
