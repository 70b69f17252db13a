import type { ComponentType, ReactNode } from 'react'

/** The states of a component by their names: elements, or components where a state needs hooks. */
export type Examples = Readonly<Record<string, ReactNode | ComponentType>>

/** What `<name>.examples.tsx` exports. */
export type ExamplesModule = {
  readonly examples: Examples
  /** What covers the page, such as an open dialog: shown one at a time. */
  readonly coveringExamples?: Examples
}
