const REFUSED: Readonly<Record<string, string>> = {
  EACCES: 'this account may not write there',
  EPERM: 'this account may not write there',
  EROFS: 'the disk is read-only',
  ENOSPC: 'the disk is full',
  ENOTDIR: 'a file is in the way',
  EEXIST: 'a file is in the way',
}

/** A sentence for a file that couldn't be written, which a person can mend; any other error as it is. */
export function readable(error: unknown): unknown {
  if (!(error instanceof Error && 'code' in error && 'path' in error)) return error
  const reason = REFUSED[String(error.code)]
  return reason ? `harborloom can’t write ${String(error.path)}: ${reason}.` : error
}
