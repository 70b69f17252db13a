/** Names this build of the application by its first file: what another one has stored may have another shape. */
export const BUILD = import.meta.url
