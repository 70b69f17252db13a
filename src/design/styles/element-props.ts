import type { ComponentProps, JSX } from 'react'

export type Tag = keyof JSX.IntrinsicElements

/** The properties of a component that the caller can turn into another element: its own, and all that the element takes. */
export type ElementProps<As extends Tag, Own> = Own & { readonly as?: As } & Omit<ComponentProps<As>, keyof Own | 'as'>
