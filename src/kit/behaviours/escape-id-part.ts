/** Makes a key fit to stand in an element's id, which references name between spaces. */
export const escapeIdPart = (key: string): string => key.replace(/[\s%]/g, encodeURIComponent)
