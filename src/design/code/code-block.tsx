import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, createContext, useContext, useState } from 'react'
import { type AnyRef, combineRefs } from '#kit/core/react/combine-refs.ts'
import { type ButtonProps } from '../button/button.tsx'
import { IconButton } from '../button/icon-button.tsx'
import { useCopied } from '../button/use-copied.ts'
import { joinClassNames } from '../styles/class-names.ts'
import { styled } from '../styles/styled.tsx'
import { typography } from '../type/typography.ts'
import { blocks, parts } from './code-block-styles.ts'

/** Knows the code of the block around, so that a button in its header can copy it. */
type CodeHolder = { readonly attach: (element: HTMLPreElement) => () => void; readonly text: () => string | undefined }
const CodeContext = createContext<CodeHolder | null>(null)

type CodeBlockProps = ComponentProps<'div'> & {
  /** "bare": fills a column that has a frame of its own. */
  readonly variant?: keyof typeof blocks
}

export function CodeBlock({ variant = 'default', className, ...rest }: CodeBlockProps) {
  const [code] = useState(holdCode)
  const { className: own } = stylex.props(parts.block, blocks[variant])
  return (
    <CodeContext value={code}>
      <div {...rest} className={joinClassNames(own, className)} />
    </CodeContext>
  )
}

export const MwCodeBlockHeader = styled('div', () => stylex.props(typography.metadata, parts.header))

export const MwCodeBlockTitle = styled('span', () => stylex.props(parts.title))

export const MwCodeBlockActions = styled('span', () => stylex.props(parts.actions))

/** The code itself; it scrolls both ways. */
export function MwCodeBlockPre({ className, ...others }: ComponentProps<'pre'>) {
  const { ref, ...rest } = others
  const attach = useContext(CodeContext)?.attach
  return (
    <pre
      {...rest}
      ref={attach && ref ? (combineRefs(attach as AnyRef, ref) as typeof ref) : (ref ?? attach)}
      className={joinClassNames(pre, className)}
    />
  )
}

/** Copies the text of the block that it stands in, without the colours. */
export function MwCodeBlockCopyButton({ onClick, ...rest }: ButtonProps) {
  const code = useContext(CodeContext)
  const { isCopied, copy } = useCopied()
  return (
    <IconButton
      icon={isCopied ? 'check' : 'copy'}
      size="icon-extra-small"
      {...rest}
      aria-label={isCopied ? 'Copied' : rest['aria-label']}
      onClick={(event, details) => {
        const result = onClick?.(event, details)
        const text = code?.text()
        if (text !== undefined) copy(text)
        return result
      }}
    />
  )
}

function holdCode(): CodeHolder {
  let code: HTMLPreElement | undefined
  const attach = (element: HTMLPreElement) => {
    code = element
    return () => {
      code = undefined
    }
  }
  return { attach, text: () => code?.textContent }
}

const { className: pre } = stylex.props(typography.code, parts.pre)
