import { cutText } from '#src/lib/cut-text.ts'
import { isSameConnector, toConnectorName } from '../connector-name.ts'
import type { AdvancedSettings, ConnectorRowData } from '../connector-source.ts'

type Taken = readonly Pick<ConnectorRowData, 'name'>[]

const MAX_TITLE_CHARS = 36

export const isSecureLink = (link: string): boolean => /^https:\/\/\S+$/.test(link)

/** What is wrong with a name that another connector has. */
export function takenProblem(name: string, taken: Taken): string | undefined {
  return taken.some(row => isSameConnector(row.name, name)) ? `There’s already a connector named ${name}.` : undefined
}

/** The name of a service that is added with one press. */
export function uniqueConnectorName(title: string, taken: Taken): string {
  const cut = cutText(title.trim(), MAX_TITLE_CHARS).trim()
  // A title without a Latin letter or a digit can't be stored.
  const name = toConnectorName(cut) ? cut : 'Connector'
  const isTaken = (tried: string) => taken.some(row => isSameConnector(row.name, tried))
  let unique = name
  for (let number = 2; isTaken(unique); number++) unique = `${name} ${number}`
  return unique
}

export type CustomConnector = { readonly name: string; readonly url: string; readonly token: string }

type Checked =
  | { readonly problem: string }
  | { readonly problem?: undefined; readonly name: string; readonly url: string; readonly settings?: AdvancedSettings }

export function checkCustomConnector(typed: CustomConnector, taken: Taken): Checked {
  const [name, url, token] = [typed.name.trim(), typed.url.trim(), typed.token.trim()]
  if (!name) return { problem: 'Give the connector a name.' }
  if (!isSecureLink(url)) return { problem: 'The server link starts with https://.' }
  const problem = takenProblem(name, taken)
  if (problem) return { problem }
  return { name, url, ...(token && { settings: { token } }) }
}
