import { createContext } from 'react'

export type FileItemState = 'done' | 'idle' | 'uploading' | 'processing' | 'error'
export type FileItemSize = 'medium' | 'small' | 'extra-small'
export type FileItemOrientation = 'horizontal' | 'vertical'

/** How the item around a part looks. */
export type FileItemLook = {
  /** `idle`: nothing happens to the file yet. */
  readonly state: FileItemState
  readonly size: FileItemSize
  readonly orientation: FileItemOrientation
}

export const FileItemContext = createContext<FileItemLook>({ state: 'done', size: 'medium', orientation: 'horizontal' })

/** Whether actions lie on a picture. */
export const OnPictureContext = createContext(false)
