import * as stylex from '@stylexjs/stylex'
import {
  Children,
  type ComponentProps,
  type FocusEvent,
  isValidElement,
  type KeyboardEvent,
  type ReactNode,
  useRef,
  useState,
} from 'react'
import { flushSync } from 'react-dom'
import { keptField } from '#src/lib/kept-field.ts'
import { IconButton } from '../button/icon-button.tsx'
import { joinClassNames } from '../styles/class-names.ts'
import { dimensionTokens, spaceTokens } from '../tokens/tokens.stylex.ts'

type SearchProps = ComponentProps<'div'> & { readonly label: string }

/** The search field of a pane's header, which folds into a button where the header is narrow. */
export function MwPanelHeaderSearch(props: SearchProps) {
  const { label, onBlur, onFocus, onInput, onKeyDown, className, children, ...rest } = props
  const given = fieldValues(children)
  const [isOpened, setOpened] = useState(false)
  const [isFocused, setFocused] = useState(false)
  const [hasText, setHasText] = useState(() => given.initial.some(Boolean))
  const isOpen = isOpened || isFocused || (given.current.length > 0 ? given.current.some(Boolean) : hasText)
  const root = useRef<HTMLDivElement>(null)
  const button = useRef<HTMLButtonElement>(null)
  const probe = useRef<HTMLSpanElement>(null)

  const close = () => {
    setOpened(false)
    setFocused(false)
  }
  const open = () => {
    // The field must be there before the user's next letter.
    flushSync(() => setOpened(true))
    fieldsIn(root.current)[0]?.focus()
  }
  const focused = (event: FocusEvent<HTMLDivElement>) => {
    onFocus?.(event)
    if (!button.current?.contains(event.target)) setFocused(true)
  }
  const blurred = (event: FocusEvent<HTMLDivElement>) => {
    onBlur?.(event)
    // The focus goes on within the search, or the whole window has lost it for a while.
    const next = event.relatedTarget ?? document.activeElement
    if (event.currentTarget.contains(next)) return
    // An agent has opened it beside somebody who writes.
    if (next === keptField()) return setFocused(false)
    // The button lost it by being hidden; the field gets it in a moment.
    if (isOpened && button.current?.contains(event.target)) return
    close()
    setHasText(holdsText(event.currentTarget))
  }
  const pressed = (event: KeyboardEvent<HTMLDivElement>) => {
    onKeyDown?.(event)
    const isFolding = (probe.current?.getClientRects().length ?? 0) > 0
    if (event.key !== 'Escape' || !isOpen || !isFolding || holdsText(event.currentTarget)) return
    event.preventDefault()
    event.stopPropagation()
    close()
    setHasText(false)
    if (event.target instanceof HTMLElement) event.target.blur()
    requestAnimationFrame(() => button.current?.focus())
  }

  return (
    <div
      {...rest}
      ref={root}
      data-slot="panel-header-search"
      data-open={isOpen ? '' : undefined}
      onFocus={focused}
      onBlur={blurred}
      onInput={event => {
        onInput?.(event)
        setHasText(holdsText(event.currentTarget))
      }}
      onKeyDown={pressed}
      className={joinClassNames(search, className)}
    >
      {/* It is there only where the header is so narrow that the search folds. */}
      <span ref={probe} {...stylex.props(styles.probe)} />
      <IconButton icon="search" ref={button} aria-label={label} onClick={open} {...stylex.props(styles.button)} />
      <div {...stylex.props(styles.field)}>{children}</div>
    </div>
  )
}

type Fields = readonly (HTMLInputElement | HTMLTextAreaElement)[]
const fieldsIn = (element: Element | null): Fields =>
  Array.from(element?.querySelectorAll<HTMLInputElement | HTMLTextAreaElement>('input, textarea') ?? [])
const holdsText = (element: Element) => fieldsIn(element).some(({ value }) => value !== '')

/** The texts that the page gives the fields in the children: those that it keeps itself, and all to begin with. */
function fieldValues(children: ReactNode): {
  readonly current: readonly string[]
  readonly initial: readonly string[]
} {
  const current: string[] = []
  const initial: string[] = []
  const visit = (child: ReactNode) => {
    if (!isValidElement<Readonly<Record<string, unknown>>>(child)) return
    const { value, defaultValue } = child.props
    if (typeof value === 'string') current.push(value)
    if (typeof defaultValue === 'string') initial.push(defaultValue)
    Children.forEach(child.props.children as ReactNode, visit)
  }
  Children.forEach(children, visit)
  return { current, initial: [...current, ...initial] }
}

const FOLDS = '@container panel-header (max-width: 48rem)'
const OPEN = ':is([data-slot="panel-header-search"][data-open] > *)'
const IS_OPEN = ':is([data-open])'

const styles = stylex.create({
  search: {
    alignItems: 'center',
    display: 'flex',
    flexGrow: { default: 0, [FOLDS]: { default: 0, [IS_OPEN]: 1 } },
    flexShrink: 0,
    marginInlineStart: { default: 0, [FOLDS]: { default: 0, [IS_OPEN]: spaceTokens.size1 } },
    minWidth: 0,
    width: { default: dimensionTokens.widthPaneSearch, [FOLDS]: 'auto' },
  },
  probe: { display: { default: 'none', [FOLDS]: { default: 'none', [OPEN]: 'block' } }, height: 0, width: 0 },
  button: { display: { default: 'none', [FOLDS]: { default: 'inline-flex', [OPEN]: 'none' } } },
  field: {
    display: { default: 'block', [FOLDS]: { default: 'none', [OPEN]: 'block' } },
    flexGrow: 1,
    minWidth: 0,
  },
})

const { className: search } = stylex.props(styles.search)
