import './message-text.css'
import * as stylex from '@stylexjs/stylex'
import { memo, type ReactNode, useMemo, useState } from 'react'
import remarkBreaks from 'remark-breaks'
import { defaultRemarkPlugins, Streamdown, type StreamdownProps } from 'streamdown/core'
import 'streamdown/styles.css'
import { Shield } from '#design/states/shield.tsx'
import { colorTokens, motionTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'
import { useCustomEmoji } from '../emoji/custom-emoji-context.ts'
import { chatMarkdownPrepass } from '#src/lib/markdown/chat-prepass.ts'
import { remarkInTime } from '#src/lib/markdown/read-markdown.ts'
import { remarkChatDialect } from '#src/lib/markdown/remark-chat-dialect.ts'
import { deepNestingPattern } from '#src/lib/markdown/deep-nesting.ts'
import { isEmojiOnly } from './is-emoji-only.ts'
import { markdownComponents } from './markdown-components.tsx'
import { messageUrlTransform } from './message-link.tsx'
import { drawPlainText } from './plain-text.tsx'
import { remarkCustomEmoji } from './remark-custom-emoji.ts'
import { remarkMentions } from './remark-mentions.ts'
import { remarkTabs } from './remark-tabs.ts'
import { useSteadyText } from './use-steady-text.ts'

/** How new words of a text come in that is still being written. */
const FADE = {
  animation: 'fadeIn',
  duration: 160,
  easing: 'ease-out',
  sep: 'word',
  stagger: 16,
  maxBacklogMs: 240,
} as const

type MessageMarkdownProps = {
  readonly text: string
  readonly edited?: boolean
  /** The text is still being written. */
  readonly caret?: boolean
  /** Matches an `@` with a name that can be mentioned. */
  readonly mention?: RegExp
}

/** Any text of a conversation, in the markdown that people and bots write there. */
export const MessageMarkdown = memo((props: MessageMarkdownProps) => {
  const { edited = false, caret = false, mention } = props
  const text = useSteadyText(props.text, caret)
  const isLarge = isEmojiOnly(text, useCustomEmoji())
  return (
    <Text
      as="div"
      dir="auto"
      variant={isLarge ? 'emojiLarge' : 'body'}
      data-inline-end={edited || caret ? '' : undefined}
    >
      <MessageTextFallback text={text}>
        {(!caret && drawPlainText(text)) || <Rendered text={text} caret={caret} mention={mention} isLarge={isLarge} />}
      </MessageTextFallback>
      {edited && <Text variant="metadata"> (edited)</Text>}
      {caret && <span aria-hidden="true" {...stylex.props(styles.caret)} />}
    </Text>
  )
})

type FallbackProps = { readonly text: string; readonly children: ReactNode }

/** Shows a text as it was typed where it can't be drawn as markdown. */
function MessageTextFallback({ text, children }: FallbackProps) {
  const plain = <p {...stylex.props(styles.plain)}>{text}</p>
  return (
    <Shield fallback={plain} revision={text}>
      {deepNestingPattern.test(text) ? plain : children}
    </Shield>
  )
}

type RenderedProps = Pick<MessageMarkdownProps, 'text' | 'caret' | 'mention'> & { readonly isLarge: boolean }

function Rendered({ text, caret = false, mention, isLarge }: RenderedProps) {
  // A text that was streamed stays so: in another mode all of it would be drawn anew.
  const [isStreamed, setStreamed] = useState(caret)
  if (caret && !isStreamed) setStreamed(true)

  const emoji = useCustomEmoji()
  const source = useMemo(() => chatMarkdownPrepass(text), [text])
  const remarkPlugins = useMemo(
    (): StreamdownProps['remarkPlugins'] => [
      ...Object.values(defaultRemarkPlugins),
      remarkInTime,
      remarkBreaks,
      remarkChatDialect,
      [remarkMentions, mention],
      [remarkCustomEmoji, emoji, isLarge],
      remarkTabs,
    ],
    [mention, emoji, isLarge],
  )
  return (
    <Streamdown
      data-message-box=""
      mode={isStreamed ? 'streaming' : 'static'}
      parseIncompleteMarkdown={caret}
      isAnimating={caret}
      animated={caret && FADE}
      controls={false}
      linkSafety={{ enabled: false }}
      urlTransform={messageUrlTransform}
      remarkPlugins={remarkPlugins}
      rehypePlugins={[]}
      components={markdownComponents}
    >
      {source}
    </Streamdown>
  )
}

const blink = stylex.keyframes({ '50%': { opacity: 0 } })

const styles = stylex.create({
  plain: { margin: 0, whiteSpace: 'pre-wrap' },
  caret: {
    animationDuration: motionTokens.durationPulse,
    animationIterationCount: 'infinite',
    animationName: { default: blink, '@media (prefers-reduced-motion: reduce)': 'none' },
    animationTimingFunction: 'step-end',
    backgroundColor: colorTokens.backgroundAccent,
    display: 'inline-block',
    height: '1em',
    marginInlineStart: '0.125em',
    verticalAlign: 'text-bottom',
    width: '0.125em',
  },
})
