/** Built scripts lie in a folder beside these files. The development server has them at its root. */
const base = import.meta.env.DEV ? location.origin : import.meta.url.replace(/\/[^/]*\/[^/]*$/, '')

/** The address of a file, or of a folder of files, that a package loads while it runs: see `tools/shipped-files.ts`. */
export const shippedFile = (path: string): string => `${base}/${path}`
