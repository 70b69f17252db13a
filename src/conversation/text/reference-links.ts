import type { TokenCodec } from '#kit/text-entry/token-input/token-text.ts'
import type { NewToken } from '#kit/text-entry/token-input/token-value.ts'
import { escapeRegExp } from '#src/lib/escape-reg-exp.ts'
import { MENTION_BOUNDARY } from '#src/lib/mentions.ts'
import { isReferenceKind, type Reference, referenceKinds } from './reference.ts'

const TARGET = /([a-z]+):([\w%.~!*'-]{1,512})/
const WHOLE_TARGET = new RegExp(`^${TARGET.source}$`)
const NAME_END = new RegExp(`^${MENTION_BOUNDARY}`, 'u')
const LINK = new RegExp(String.raw`\[((?:\\.|[^\\[\]\n]){1,200})\]\((${TARGET.source})\)`, 'g')

const sigilOf = (kind: string) => (isReferenceKind(kind) ? referenceKinds[kind].sigil : '')

/** Of a kind that may be unknown here. */
type Written = { readonly kind: string; readonly id: string; readonly label?: string }

/** The name with its kind's sign, such as `#general`. */
const signed = ({ kind, label = '' }: Written) => sigilOf(kind) + unsigned(kind, label)
const unsigned = (kind: string, label: string) =>
  label.slice(label.startsWith(sigilOf(kind)) ? sigilOf(kind).length : 0)

/** A reference as messages write it: a markdown link to its kind and id. One of an unknown kind is its name alone. */
export function formatReference(reference: Written): string {
  const label = signed(reference)
    .replace(/[\\[\]]/g, String.raw`\$&`)
    .replaceAll('\n', ' ')
  if (!isReferenceKind(reference.kind)) return label
  const id = encodeURIComponent(reference.id).replaceAll('(', '%28').replaceAll(')', '%29')
  return `[${label}](${reference.kind}:${id})`
}

/** Reads the target of such a link. */
export function parseReferenceTarget(target: string, label = ''): Reference | undefined {
  const [, kind = '', id = ''] = WHOLE_TARGET.exec(target) ?? []
  if (!isReferenceKind(kind)) return undefined
  try {
    return { kind, id: decodeURIComponent(id), label: unsigned(kind, label) }
  } catch {
    return undefined // a lone % is no encoding
  }
}

/** A text in pieces: what is said, and what is referred to. */
export function splitReferences(text: string): readonly (string | Reference)[] {
  const pieces: (string | Reference)[] = []
  let end = 0
  for (const match of text.matchAll(LINK)) {
    const [link, label = '', target = ''] = match
    const reference = parseReferenceTarget(target, label.replace(/\\(.)/g, '$1'))
    if (!reference) continue
    if (match.index > end) pieces.push(text.slice(end, match.index))
    pieces.push(reference)
    end = match.index + link.length
  }
  if (end < text.length) pieces.push(text.slice(end))
  return pieces
}

/** A text with names in place of its links, for fields that show no chips. `withLinks` gives them back to what was made of it. */
export function withoutLinks(text: string) {
  let shown = ''
  const linkAt = new Map<number, Reference>()
  for (const piece of splitReferences(text)) {
    if (typeof piece !== 'string') linkAt.set(shown.length, piece)
    shown += typeof piece === 'string' ? piece : signed(piece)
  }
  const withLinks = (typed: string): string => {
    if (typed === shown || linkAt.size === 0) return typed === shown ? text : typed
    const longestFirst = [...linkAt.values()].map(signed).toSorted((one, other) => other.length - one.length)
    const names = new RegExp(longestFirst.map(escapeRegExp).join('|'), 'gu')
    // Two people may have one name, and it may be mere words: the nth stays what the nth was.
    const before = [...shown.matchAll(names)]
    return typed.replace(names, (name, at: number) => {
      const rest = typed.slice(at + name.length)
      // `@Anna` isn't Ann, unless the letter stood behind her name before.
      const nth = before.findIndex(({ 0: known, index }) => {
        const restBefore = shown.slice(index + name.length)
        const isWhole = NAME_END.test(rest) && (linkAt.has(index) || NAME_END.test(restBefore))
        return known === name && (isWhole || rest[0] === restBefore[0])
      })
      const reference = nth < 0 ? undefined : linkAt.get(before.splice(nth, 1)[0]?.index ?? -1)
      if (!reference) return name
      // With the words behind it, a name may read like a longer one.
      return formatReference(reference) + name.slice(signed(reference).length)
    })
  }
  return { shown, withLinks }
}

type ReferenceToken = Pick<NewToken, 'type' | 'value' | 'label'>

export const referenceToToken = (reference: Reference): ReferenceToken => ({
  type: reference.kind,
  value: reference.id,
  label: signed(reference),
})

export const tokenToReference = ({ type, value, label }: ReferenceToken): Reference | undefined =>
  isReferenceKind(type) ? { kind: type, id: value, label: unsigned(type, label) } : undefined

/** Each letter that is typed writes the whole message again, with the same tokens. */
const written = new WeakMap<ReferenceToken, string>()

function writeToken(token: ReferenceToken): string {
  const reference = tokenToReference(token)
  const text = reference ? formatReference(reference) : token.label
  written.set(token, text)
  return text
}

/** Lets a text field show references as tokens. */
export const referenceTokens: TokenCodec = {
  format: token => written.get(token) ?? writeToken(token),
  parse: text => splitReferences(text).map(piece => (typeof piece === 'string' ? piece : referenceToToken(piece))),
}
