/** A list that several reads make up, as screens see it. */
export type DirectoryQuery<Data> = {
  /** Stays while it is read again, and when that fails. */
  readonly data?: Data
  readonly error?: Error
  readonly fetching: boolean
  readonly refetch: () => Promise<void>
}

/** What takes the place of a list that couldn't be read, if that is so. */
export const loadFailure = ({ data, error, fetching, refetch }: DirectoryQuery<unknown>, what: string) =>
  data === undefined && error ? { what, retrying: fetching, onRetry: () => void refetch() } : undefined

export const refetchAll =
  (...reads: readonly { readonly refresh: () => Promise<void> }[]) =>
  async (): Promise<void> => {
    await Promise.all(reads.map(read => read.refresh()))
  }
