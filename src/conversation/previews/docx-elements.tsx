import { createElement, type ReactNode } from 'react'
import { mwMarkdownClasses } from '#design/code/markdown-elements.tsx'

/** Rebuilds a converted document from the few elements that it may have. Nothing else of the HTML reaches the page. */
export function parseDocxHtml(html: string): readonly ReactNode[] {
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  return rebuild(body, 'docx')
}

const rebuild = (parent: Node, key: string): readonly ReactNode[] =>
  Array.from(parent.childNodes, (node, index) => {
    if (node instanceof Text) return node.data
    return node instanceof Element ? docxElement(node, `${key}-${index}`) : null
  })

const LINK = /^(?:https?:|mailto:|#)/i
const EMBEDDED_IMAGE = /^data:image\/(?:png|jpe?g|gif|webp);base64,/i
const DRESSED = new Set([
  'h1',
  'h2',
  'h3',
  'h4',
  'h5',
  'h6',
  'p',
  'ul',
  'ol',
  'li',
  'code',
  'pre',
  'blockquote',
  'table',
  'th',
  'td',
] as const)
const PLAIN = new Set('strong b em i u s del sub sup span thead tbody tr'.split(' '))

function docxElement(element: Element, key: string): ReactNode {
  const tag = element.localName
  if (tag === 'br') return <br key={key} />
  if (tag === 'hr') return <hr key={key} className={mwMarkdownClasses.hr} />
  if (tag === 'img') {
    const src = element.getAttribute('src') ?? ''
    if (!EMBEDDED_IMAGE.test(src)) return null
    return <img key={key} src={src} alt={element.getAttribute('alt') ?? ''} className={mwMarkdownClasses.img} />
  }
  const children = rebuild(element, key)
  if (tag === 'a') {
    const href = element.getAttribute('href') ?? ''
    if (!LINK.test(href)) return <span key={key}>{children}</span>
    return (
      <a key={key} href={href} target="_blank" rel="noopener noreferrer" className={mwMarkdownClasses.a}>
        {children}
      </a>
    )
  }
  for (const dressed of DRESSED) {
    if (tag === dressed) return createElement(tag, { key, className: mwMarkdownClasses[dressed] }, children)
  }
  return createElement(PLAIN.has(tag) ? tag : 'div', { key }, children)
}
