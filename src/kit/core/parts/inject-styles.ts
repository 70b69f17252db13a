import { pageSingleton } from '../input/page-singleton.ts'

type Sheets = Map<string, { readonly sheet: CSSStyleSheet; readonly text: string }>

const constructed = pageSingleton('ui-sdk.styles@1', () => new WeakMap<Document, Sheets>())
const elementTexts = new WeakMap<Element, string>()
const nonces = new WeakMap<Document, string | null>()

/** Puts a style sheet of the kit into the document, once per id; another text replaces the last one. */
export function injectStyles(document: Document, id: string, css: string) {
  const head: HTMLHeadElement | null = document.head
  if (!head) return
  const nonce = cspNonce(document)
  if (nonce === '' && 'adoptedStyleSheets' in document) adopt(document, id, css)
  else writeStyleElement(head, id, css, nonce)
}

/** Keeps hidden parts hidden, whatever `display` the page's styles give them. */
export const injectHiddenPartStyle = (document: Document) =>
  injectStyles(
    document,
    'ui-sdk-hidden',
    '@layer ui-sdk { :where([data-slot][hidden]:not([hidden="until-found"])) { display: none !important } }',
  )

/** The nonce that the page's security policy asks of styles; null without such a policy. */
export function cspNonce(document: Document): string | null {
  const known = nonces.get(document)
  if (known !== undefined) return known
  const nonce = findNonce(document)
  nonces.set(document, nonce)
  return nonce
}

function findNonce(document: Document): string | null {
  for (let scope: Document | undefined = document; scope; scope = scope.defaultView?.frameElement?.ownerDocument) {
    const meta = scope.head.querySelector<HTMLMetaElement>('meta[property="csp-nonce"]')
    if (meta) return meta.nonce || (meta.getAttribute('nonce') ?? '')
  }
  return null
}

function adopt(document: Document, id: string, css: string) {
  const sheets: Sheets = constructed.get(document) ?? new Map()
  constructed.set(document, sheets)
  const known = sheets.get(id) ?? { sheet: new (document.defaultView ?? window).CSSStyleSheet(), text: '' }
  if (known.text !== css) known.sheet.replaceSync(css)
  sheets.set(id, { sheet: known.sheet, text: css })
  if (!document.adoptedStyleSheets.includes(known.sheet)) document.adoptedStyleSheets.push(known.sheet)
}

function writeStyleElement(head: HTMLHeadElement, id: string, css: string, nonce: string | null) {
  const known = head.ownerDocument.getElementById(id)
  if (known && elementTexts.get(known) === css) return
  const style = known ?? head.ownerDocument.createElement('style')
  style.textContent = css
  elementTexts.set(style, css)
  if (known) return
  style.id = id
  if (nonce) style.nonce = nonce
  const last = [...head.querySelectorAll(':scope > style[id^="ui-sdk-"]')].at(-1)
  if (last) last.after(style)
  else head.prepend(style)
}
