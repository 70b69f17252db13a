import type { ComponentProps } from 'react'
import remarkBreaks from 'remark-breaks'
import { type Components, defaultRemarkPlugins, Streamdown } from 'streamdown/core'
import { remarkInTime } from '#src/lib/markdown/read-markdown.ts'
import {
  markdownArticleClass,
  mwMarkdownClasses,
  mwMarkdownComponents,
  renderedMarkdown,
} from '../code/markdown-elements.tsx'

/** A markdown file as it is meant to be read. */
export const MarkdownArticle = ({ text }: { readonly text: string }) => (
  <article>
    <Streamdown
      mode="static"
      controls={false}
      linkSafety={{ enabled: false }}
      urlTransform={address => (isSafe(address) ? address : '')}
      remarkPlugins={remarkPlugins}
      // What it adds by itself would judge the addresses once more, by other rules.
      rehypePlugins={[]}
      components={components}
      className={markdownArticleClass}
    >
      {text}
    </Streamdown>
  </article>
)

/** Anything else could act in the page. */
const isSafe = (address: string) => /^(https?:|mailto:|#)/i.test(address)

const SafeLink = ({ href, children }: ComponentProps<'a'>) =>
  href !== undefined && isSafe(href) ? (
    <a href={href} target="_blank" rel="noopener noreferrer" className={mwMarkdownClasses.a}>
      {children}
    </a>
  ) : (
    <span>{children}</span>
  )

/** A refused address is empty, which a browser would take for that of the page. */
const SafeImage = ({ src, ...rest }: ComponentProps<'img'>) => (
  <mwMarkdownComponents.img {...rest} src={src || undefined} />
)

const remarkPlugins = [...Object.values(defaultRemarkPlugins), remarkInTime, remarkBreaks]

const components = {
  ...renderedMarkdown,
  inlineCode: mwMarkdownComponents.code,
  a: SafeLink,
  img: SafeImage,
} as Components
