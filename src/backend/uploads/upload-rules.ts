export const UPLOAD_LIMIT_BYTES = 25 * 1024 * 1024

/** Messages show these as pictures, and other files as rows. */
export const inlineImageTypes = ['image/png', 'image/jpeg', 'image/gif', 'image/webp', 'image/avif'] as const

/** For fields that take a picture. */
export const IMAGE_ACCEPT = inlineImageTypes.join(',')
