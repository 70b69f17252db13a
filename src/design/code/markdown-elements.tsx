import * as stylex from '@stylexjs/stylex'
import type { ComponentType, JSX } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { typography } from '../type/typography.ts'
import { markdown } from './markdown-styles.ts'

const looks = {
  h1: [typography.title, markdown.heading],
  h2: [typography.title, markdown.heading],
  h3: [typography.itemTitle, markdown.heading],
  h4: [typography.itemTitle, markdown.heading],
  h5: [typography.itemTitle, markdown.heading],
  h6: [typography.itemTitle, markdown.heading],
  p: [markdown.p],
  ul: [markdown.list, markdown.ul],
  ol: [markdown.list, markdown.ol],
  li: [markdown.li],
  code: [typography.code, markdown.code],
  pre: [typography.code, markdown.pre],
  blockquote: [markdown.blockquote],
  a: [focusStyles.ring, markdown.a],
  hr: [markdown.hr],
  img: [markdown.img],
  table: [markdown.table],
  th: [markdown.cell, markdown.th],
  td: [markdown.cell],
} as const

export type MarkdownTag = keyof typeof looks
const TAGS = Object.keys(looks) as MarkdownTag[]

const tableOf = <Value,>(valueOf: (tag: MarkdownTag) => Value) =>
  Object.fromEntries(TAGS.map(tag => [tag, valueOf(tag)])) as Record<MarkdownTag, Value>

/** How the elements of rendered markdown look. */
export const mwMarkdownClasses = tableOf(tag => stylex.props(looks[tag]).className ?? '')

/** How a whole text stands in its page, block below block. */
export const { className: markdownArticleClass = '' } = stylex.props(typography.body, markdown.article)

/** What a renderer adds to the attributes of an element: its place in the text's syntax. */
type Rendered = { readonly node?: unknown }
type MarkdownComponents = { readonly [Tag in MarkdownTag]: ComponentType<JSX.IntrinsicElements[Tag] & Rendered> }

/** The same as components for a renderer. Links from outside need a check of their address besides. */
export const mwMarkdownComponents = tableOf(componentOf) as MarkdownComponents

/** The box before an item of a list of tasks. */
const TaskBox = ({ node: _node, ...rest }: JSX.IntrinsicElements['input'] & Rendered) => (
  <input {...rest} aria-label={rest.checked ? 'Done' : 'To do'} />
)

/** The renderer dresses every element that isn't named. */
const PLAIN = ['strong', 'section', 'sub', 'sup', 'thead', 'tbody', 'tr'] as const

/** All that a whole rendered text needs. */
export const renderedMarkdown = {
  ...mwMarkdownComponents,
  ...Object.fromEntries(PLAIN.map(tag => [tag, tag])),
  input: TaskBox,
}

function componentOf(Tag: MarkdownTag) {
  return ({ className, ...rest }: Rendered & { readonly className?: string }) => {
    const attributes = { ...rest, node: undefined, className: joinClassNames(mwMarkdownClasses[Tag], className) }
    return <Tag {...attributes} />
  }
}
