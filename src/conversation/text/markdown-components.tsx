import type { Element } from 'hast'
import type { ComponentProps } from 'react'
import type { Components } from 'streamdown/core'
import { mwMarkdownComponents, renderedMarkdown } from '#design/code/markdown-elements.tsx'
import { backendAddress } from '#src/backend/backend-address.ts'
import { uploadAddress } from '#src/backend/uploads/upload-address.ts'
import { ImageWithFallback } from '../emoji/custom-emoji.tsx'
import { languageOf, messageCodeLanguage } from '../markdown/code-languages.ts'
import { ColoredCode } from '../markdown/colored-code.tsx'
import { Spoiler } from '../markdown/spoiler.tsx'
import { CodeBlockFrame } from './code-block-frame.tsx'
import { MessageLink } from './message-link.tsx'
import { MentionChip } from './profile-card.tsx'
import { EMOJI_TAG } from './remark-custom-emoji.ts'

type Rendered<Tag extends 'code' | 'img' | 'pre' | 'span'> = ComponentProps<Tag> & { readonly node?: Element }

function MessagePre({ node, children }: Rendered<'pre'>) {
  const [code] = node?.children ?? []
  return <CodeBlockFrame language={code?.type === 'element' ? languageOf(code) : undefined}>{children}</CodeBlockFrame>
}

function MessageCode({ node, children, ...rest }: Rendered<'code'>) {
  const language = messageCodeLanguage((node && languageOf(node)) ?? '')
  const [text] = node?.children ?? []
  const isColored = language && text?.type === 'text'
  return (
    <mwMarkdownComponents.code {...rest}>
      {isColored ? <ColoredCode key={language} code={text.value} language={language} /> : children}
    </mwMarkdownComponents.code>
  )
}

function MessageSpan({ node: _node, children, ...rest }: Rendered<'span'> & { readonly 'data-mention'?: string }) {
  const name = rest['data-mention']
  if ('data-spoiler' in rest) return <Spoiler>{children}</Spoiler>
  return name === undefined ? <span {...rest}>{children}</span> : <MentionChip name={name}>{children}</MentionChip>
}

/** Loads only pictures that were uploaded here: any other would tell its owner who reads the message. */
function MessageImage({ src, alt, title }: Rendered<'img'>) {
  const address = uploadOf(String(src))
  if (address === undefined) return <MessageLink href={src}>{alt || src}</MessageLink>
  return <mwMarkdownComponents.img src={address} alt={alt} title={title} />
}

function uploadOf(address: string): string | undefined {
  const url = URL.parse(address, location.href)
  if (!url?.pathname.startsWith('/api/uploads/')) return undefined
  const homes = [location.href, backendAddress('/')].map(home => URL.parse(home, location.href))
  const isOwn = homes.some(home => home?.protocol === url.protocol && home.host === url.host)
  return isOwn ? uploadAddress(url.pathname + url.search) : undefined
}

const MessageEmoji = ({ node: _node, ...rest }: Rendered<'img'>) => (
  <ImageWithFallback {...rest} data-emoji="" draggable={false} fallback={<span title={rest.alt}>{rest.alt}</span>} />
)

export const markdownComponents = {
  ...renderedMarkdown,
  a: MessageLink,
  code: MessageCode,
  img: MessageImage,
  pre: MessagePre,
  span: MessageSpan,
  [EMOJI_TAG]: MessageEmoji,
} as Components
