/** The username that a typed name becomes; empty when none of its characters is allowed. */
export const handleFromName = (name: string): string =>
  name
    .normalize('NFKD') // takes accents off their letters
    .toLowerCase()
    .replace(/[^a-z0-9._-]/g, '')
