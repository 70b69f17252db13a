/** A list that several reads make up, as screens see it. */
export type DirectoryQuery<Data> = {
  /** Stays while it is read again, and when that fails. */
  readonly data?: Data
  readonly error?: Error
  readonly fetching: boolean
  readonly refetch: () => Promise<void>
}

export const refetchAll =
  (...reads: readonly { readonly refresh: () => Promise<void> }[]) =>
  async (): Promise<void> => {
    await Promise.all(reads.map(read => read.refresh()))
  }
