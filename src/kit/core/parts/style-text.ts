/** The properties of a kit's style text: "name: value" pairs between semicolons. */
export function parseStyle(text: string): [property: string, value: string][] {
  return text.split(';').flatMap(pair => {
    const colon = pair.indexOf(':')
    return colon < 0 ? [] : [[pair.slice(0, colon).trim(), pair.slice(colon + 1).trim()]]
  })
}
