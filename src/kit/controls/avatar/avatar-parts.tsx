import { bindParts } from '#kit/core/react/bind-parts.ts'
import { avatar } from './avatar.ts'

const parts = bindParts(avatar, { root: 'span', image: 'img', fallback: 'span' })

export const AvatarRoot = parts.Root
export const AvatarImage = parts.Image
export const AvatarFallback = parts.Fallback
