import { registerCustomProperties } from '#kit/core/parts/style-property.ts'

/** Written on the root, and kept from what lies inside the content. */
export const ROOT_PROPERTIES = [
  '--scroll-area-overflow-x-start',
  '--scroll-area-overflow-x-end',
  '--scroll-area-overflow-y-start',
  '--scroll-area-overflow-y-end',
  '--scroll-area-progress-x',
  '--scroll-area-progress-y',
] as const

export const registerRootProperties = () => registerCustomProperties(ROOT_PROPERTIES)
