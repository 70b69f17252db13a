type PageLine = { readonly key: string; readonly title: string; readonly path?: string }

/** Reads "/photos — Photos", or a title alone, from each line. */
export function pageLines(text: string): readonly PageLine[] {
  const seen = new Map<string, number>()
  return text
    .split(/\r?\n/)
    .map(line => line.trim())
    .filter(Boolean)
    .map(line => {
      const before = seen.get(line) ?? 0
      seen.set(line, before + 1)
      const { path, title = line } = /^(?<path>\/\S*)\s+[—–-]\s+(?<title>.+)$/.exec(line)?.groups ?? {}
      return { key: `${line} ${before}`, title, path }
    })
}
