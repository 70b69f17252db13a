import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import type { EditorAdapter } from '../../editor-adapter.ts'
import {
  createTokenInputController,
  TokenInputEditor,
  TokenInputRoot,
  type TokenInputRootProps,
} from '../token-input-parts.tsx'
import type { TokenInputValue } from '../token-value.ts'

const STYLE = { width: 400, font: '16px/20px monospace' }

/** The value as text, with tokens in brackets. */
export const written = (value: TokenInputValue | undefined) =>
  value
    ?.map(part => (typeof part === 'string' ? part : `[${part.status ? `${part.status} ` : ''}${part.label}]`))
    .join('')

function editorOf({ editor }: ReturnType<typeof createTokenInputController>): EditorAdapter {
  if (typeof editor === 'function') throw new Error('no token input')
  return editor
}

/** Shows a token input named "Message". */
export function openTokenInput({ children, ...props }: TokenInputRootProps = {}) {
  const input = createTokenInputController()
  const reasons: string[] = []
  render(
    <TokenInputRoot
      controller={input}
      {...props}
      onValueChange={(value, details) => {
        reasons.push(details.reason)
        props.onValueChange?.(value, details)
      }}
    >
      <TokenInputEditor aria-label="Message" style={STYLE} />
      {children}
    </TokenInputRoot>,
  )
  const text = () => written(input.getValue())
  return {
    input,
    editor: editorOf(input),
    element: page.getByLabelText('Message').element() as HTMLElement,
    reasons,
    text,
    press: async (keys: string) => {
      await userEvent.keyboard(keys)
      return text()
    },
  }
}
