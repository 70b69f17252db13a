/** A name for a model that the catalogue lacks: "Gpt 5.4 Mini" for `openai/gpt-5.4-mini`. */
export const prettyModelName = (id: string): string =>
  id
    .slice(id.lastIndexOf('/') + 1)
    .split('-')
    .map(word => word.charAt(0).toUpperCase() + word.slice(1))
    .join(' ')
