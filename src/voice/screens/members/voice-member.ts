import type { ReactNode, Ref } from 'react'

/** Somebody in a voice channel, as the server lists them. */
export type VoiceMember = {
  readonly id: string
  readonly name: string
  /** They share their screen. */
  readonly live?: boolean
  /** Muted by the server. */
  readonly mute?: boolean
  /** Deafened by the server. */
  readonly deaf?: boolean
  /** In the call without a microphone. */
  readonly listening?: boolean
}

/** What is known only of people in one's own call. */
export type LiveMarks = { readonly camera?: boolean; readonly deafened?: boolean; readonly muted?: boolean }

/** Draws the row of one member. The ring's element shows how loud they are. */
export type DrawMember = (member: VoiceMember, marks?: LiveMarks, ringRef?: Ref<HTMLElement>) => ReactNode
