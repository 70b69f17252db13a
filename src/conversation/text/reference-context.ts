import { createContext } from 'react'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import type { PlaceMark } from '#src/places/marks/place-mark.ts'
import type { Reference } from './reference.ts'

/** What is known about a referenced thing right now. */
type ResolvedReference = {
  readonly label: string
  readonly member?: AvatarMember
  readonly mark?: PlaceMark
  /** It was deleted, or this person can't see it. */
  readonly missing?: boolean
}

type References = {
  readonly resolve?: (reference: Reference) => ResolvedReference | undefined
  readonly open?: (reference: Reference) => void
  readonly search?: (query: string, sigil: '@' | '#') => readonly Reference[]
}

/** Finds, names and opens what messages point to. Without a value references show their own label and can't be opened. */
export const ReferenceContext = createContext<References>({})
