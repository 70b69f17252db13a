const KB = 1024
const MB = 1024 * KB
const GB = 1024 * MB

/** Such as 1.5 KB. */
export const formatFileSize = (bytes: number): string =>
  bytes < GB ? fileSizeText(bytes) : `${(bytes / GB).toFixed(1)} GB`

/** Such as 1.5 KB, and never larger units than MB: for lists whose sizes are compared. */
export function fileSizeText(bytes: number): string {
  if (bytes < KB) return `${bytes} B`
  return bytes < MB ? `${(bytes / KB).toFixed(1)} KB` : `${(bytes / MB).toFixed(1)} MB`
}

/** Such as 2 KB, for lists with little room. */
export const messageFileSize = (bytes: number): string =>
  bytes >= KB && bytes < MB ? `${Math.round(bytes / KB)} KB` : fileSizeText(bytes)
