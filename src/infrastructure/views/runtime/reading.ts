/** Cells of a result that is a table. */
type ReadingTable = {
  readonly headers: readonly { readonly label: string }[]
  readonly rows: readonly (readonly string[])[]
  readonly columns: readonly string[]
}

/** What one read of a source, or one action on it, gave. */
export type Reading = {
  /** Milliseconds since 1970. */
  readonly checkedAt: number
  readonly data: unknown
  readonly table?: ReadingTable
  readonly projections?: Readonly<Record<string, readonly unknown[]>>
  readonly projectionErrors?: Readonly<Record<string, string>>
  readonly presence?: Readonly<Record<string, boolean>>
  readonly presenceErrors?: Readonly<Record<string, string>>
  /** How soon the source may be read again by itself. */
  readonly refreshAfterMs?: number
  /** Tells the connection to the resource under which it was read. */
  readonly binding?: string
}

/** How far an open view is with one of its sources. */
export type ReadingState = {
  readonly value?: Reading
  /** What the value was read with. */
  readonly input?: Readonly<Record<string, unknown>>
  readonly loading: boolean
  readonly error?: string
  /** What the failure itself said. */
  readonly reason?: string
  /** The source was read, but not all of its data could be brought into form. */
  readonly errorKind?: 'projection'
}
