import {
  type ComponentProps,
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useLayoutEffect,
  useRef,
  useSyncExternalStore,
} from 'react'
import { createPortal } from 'react-dom'
import { fieldControlRender, FieldContext, useFieldControl } from '#kit/controls/field/use-field-control.tsx'
import { bindParts, type ElementProps } from '#kit/core/react/bind-parts.ts'
import { createController } from '#kit/core/declaring/controller.ts'
import type { PartStateOf } from '#kit/core/declaring/define-component.ts'
import { requireHandle as useRequiredHandle, useHandle } from '#kit/core/parts/part-scope.ts'
import { useRenderedPart } from '#kit/core/react/use-rendered-part.ts'
import { tokensToHtml } from './token-html.ts'
import type { TokenInputApi } from './token-input-api.ts'
import { tokenInput } from './token-input.ts'
import type { Token } from './token-value.ts'

const { Root, Editor, FormInput } = bindParts(tokenInput, { editor: 'div', 'form-input': 'textarea' })

export const createTokenInputController = () => createController<TokenInputApi>()

type RenderToken = (token: Token) => ReactNode
export type TokenInputRootProps = ComponentProps<typeof Root> & {
  /** Draws what stands for a token in the text, in place of its label. */
  readonly renderToken?: RenderToken
}

/** Holds the value that a `TokenInputEditor` inside it edits. */
export function TokenInputRoot({ renderToken, children, ...options }: TokenInputRootProps) {
  const field = useFieldControl(useContext(FieldContext))
  const name = options.name ?? field?.name
  return (
    <Root {...options} name={name} disabled={options.disabled || field?.disabled}>
      {children}
      {renderToken && <DrawnTokens renderToken={renderToken} />}
      {name && <FormInput />}
    </Root>
  )
}

/** The element in which the person writes. */
export function TokenInputEditor({ render, ...props }: ComponentProps<typeof Editor>) {
  const control = useFieldControl(useContext(FieldContext))
  const handle = useHandle(tokenInput)
  // What is inside belongs to the editor's renderer: React writes it once, for the first paint.
  const painted = useRef<{ __html: string }>(undefined)
  if (handle) painted.current ??= { __html: tokensToHtml(handle.state.value, handle.api.internal.describe) }
  return (
    <Editor {...props} dangerouslySetInnerHTML={painted.current} render={fieldControlRender(control, 'div', render)} />
  )
}

const DrawnToken = createContext<Token | undefined>(undefined)

function DrawnTokens({ renderToken }: { readonly renderToken: RenderToken }) {
  const { instance, api } = useRequiredHandle(tokenInput)
  const { store } = instance
  const subscribe = useCallback((listener: () => void) => store.subscribe(listener), [store])
  useSyncExternalStore(subscribe, () => store.get().hosts)
  useLayoutEffect(() => {
    store.set({ custom: true })
    return () => store.set({ custom: false })
  }, [store])
  const hosts = api.internal.view.attached()?.renderer.hosts() ?? []
  return hosts.map(({ id, token, host }) =>
    createPortal(<DrawnToken value={token}>{renderToken(token)}</DrawnToken>, host, id),
  )
}

/** The element of a token that `renderToken` draws. */
export function TokenInputToken(props: ElementProps<'span', never, PartStateOf<typeof tokenInput, 'token'>>) {
  const token = useContext(DrawnToken)
  if (!token) throw new Error('<TokenInputToken> must be used inside renderToken.')
  return useRenderedPart(tokenInput, 'token', { id: token.id, token: token.id }, props, 'span')
}
