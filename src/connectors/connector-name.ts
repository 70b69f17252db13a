/** The word under which a connector is stored, and by which sessions call its tools: "Hugging Face" is `huggingFace`. */
export function toConnectorName(typed: string): string {
  const [first = '', ...others] = typed.split(/[^a-z\d]+/i).filter(Boolean)
  const name =
    first.toLowerCase() + others.map(part => part.charAt(0).toUpperCase() + part.slice(1).toLowerCase()).join('')
  return name === '' || /^[a-z]/.test(name) ? name : `c${name}`
}

/** Whether both names, typed or stored, stand for one connector. */
export const isSameConnector = (one: string, other: string): boolean => keyOf(one) === keyOf(other)

const keyOf = (name: string) => toConnectorName(name).toLowerCase()
