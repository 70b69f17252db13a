import { registerCustomProperties } from '#kit/core/parts/style-property.ts'

/** So that a change of the room restyles the popup, not all that it holds. */
export const registerRoomProperties = () => registerCustomProperties(['--available-height', '--available-width'])
