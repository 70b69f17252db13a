import * as stylex from '@stylexjs/stylex'
import {
  Children,
  type ComponentProps,
  createContext,
  type Dispatch,
  isValidElement,
  type KeyboardEvent,
  type ReactNode,
  type RefObject,
  type SetStateAction,
  useContext,
  useEffect,
  useId,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { joinClassNames } from '#design/styles/class-names.ts'
import { keyboardFocusProps } from '#design/styles/keyboard-focus.ts'
import { pickerSearchStyles } from '#design/styles/picker-search-styles.ts'
import { typography } from '#design/type/typography.ts'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { InputRoot } from '#kit/text-entry/text-roots.tsx'
import { gifColumns, nextGifInColumns } from './gif-columns.ts'
import { gifStyles } from './gif-picker-styles.ts'
import { watchEnd } from './watch-end.ts'

type Active = { readonly value: string; readonly id: string }
type Picker = {
  readonly listId: string
  /** The item that Enter picks. */
  readonly active: Active | undefined
  readonly setActive: Dispatch<SetStateAction<Active | undefined>>
  /** Something is searched for. */
  readonly query: boolean
  readonly setQuery: (query: boolean) => void
  readonly listed: boolean
  readonly setListed: (listed: boolean) => void
  /** How high the list was when its end was told. Another search has it told anew. */
  readonly toldRef: RefObject<number | undefined>
  readonly reduceMotion: boolean
  readonly select: (value: string) => void
  readonly root: RefObject<HTMLDivElement | null>
}

const PickerContext = createContext<Picker | undefined>(undefined)

function usePicker(part: string): Picker {
  const picker = useContext(PickerContext)
  if (!picker) throw new Error(`${part} goes inside a GifPicker.`)
  return picker
}

type PickerProps = ComponentProps<'div'> & {
  /** Gets the value of the item that was picked. */
  readonly onGifSelect: (value: string) => void
  /** Shows pictures that stand still. */
  readonly reduceMotion?: boolean
}

/** A search field and a list of GIFs, which the field's keys walk through. */
export function GifPicker({ onGifSelect, reduceMotion = false, ...rest }: PickerProps) {
  const listId = useId()
  const [active, setActive] = useState<Active>()
  const [query, setQuery] = useState(false)
  const [listed, setListed] = useState(false)
  const toldRef = useRef<number>(undefined)
  const root = useRef<HTMLDivElement>(null)
  const onSelect = useRef(onGifSelect)
  useLayoutEffect(() => void (onSelect.current = onGifSelect), [onGifSelect])
  const picker = useMemo(() => {
    const select = (value: string) => onSelect.current(value)
    return { listId, active, setActive, query, setQuery, listed, setListed, toldRef, reduceMotion, select, root }
  }, [listId, active, query, listed, reduceMotion])
  return (
    <PickerContext value={picker}>
      <div {...rest} ref={root} />
    </PickerContext>
  )
}

type SearchProps = Omit<ComponentProps<typeof InputRoot>, 'value' | 'onValueChange'> & {
  readonly value: string
  readonly onValueChange: (text: string) => void
}

export function GifPickerSearch({ value, onValueChange, onKeyDown, ...rest }: SearchProps) {
  const picker = usePicker('GifPickerSearch')
  const { active, setActive, setQuery, listed, listId, toldRef, select, root } = picker
  useLayoutEffect(() => setQuery(value.trim() !== ''), [setQuery, value])
  const handleKey = (event: KeyboardEvent<HTMLInputElement>) => {
    onKeyDown?.(event)
    if (event.defaultPrevented || event.nativeEvent.isComposing) return
    const items = Array.from(root.current?.querySelectorAll<HTMLElement>('[data-gif-item]') ?? [])
    const current = items.find(({ id }) => id === active?.id)
    if (event.key === 'Enter') {
      if (current?.dataset.value === undefined) return
      event.preventDefault()
      return select(current.dataset.value)
    }
    const next = nextGifInColumns(items, current, event.key)
    if (!next) return
    event.preventDefault()
    setActive({ value: next.dataset.value ?? '', id: next.id })
    next.scrollIntoView({ block: 'nearest' })
  }
  return (
    <div {...stylex.props(pickerSearchStyles.row)}>
      <MwIcon name="search" />
      <InputRoot
        type="text"
        role="combobox"
        aria-label="Search GIFs"
        aria-expanded={listed}
        aria-controls={listed ? listId : undefined}
        aria-activedescendant={active?.id}
        aria-autocomplete="list"
        autoComplete="off"
        placeholder="Search GIFs"
        {...rest}
        {...keyboardFocusProps(rest)}
        value={value}
        onValueChange={text => {
          setActive(undefined)
          toldRef.current = undefined
          onValueChange(text)
        }}
        onKeyDown={handleKey}
        className={searchField}
      />
    </div>
  )
}

type ContentProps = ComponentProps<'div'> & {
  /** Called when little is left below, once for each length of the list. */
  readonly onEndReached?: () => void
}

export function GifPickerContent({ onEndReached, className, ...rest }: ContentProps) {
  const { toldRef } = usePicker('GifPickerContent')
  const ref = useRef<HTMLDivElement>(null)
  const reached = useRef(onEndReached)
  useLayoutEffect(() => void (reached.current = onEndReached), [onEndReached])
  useEffect(() => {
    if (!ref.current) return undefined
    return watchEnd(ref.current, toldRef, () => reached.current?.())
  }, [toldRef])
  return <div {...rest} ref={ref} className={joinClassNames(contentClass, className)} />
}

type Place = { readonly id: string; readonly column: number; readonly position: number; readonly count: number }
const PlaceContext = createContext<Place | undefined>(undefined)

/** Lays its `GifPickerItem`s out in two columns. */
export function GifPickerList({ children }: { readonly children: ReactNode }) {
  const { listId, setListed, query, setActive } = usePicker('GifPickerList')
  const items = Children.toArray(children).filter(child => isValidElement<GifPickerItemProps>(child))
  const columns = gifColumns(items.map(({ props }) => props))
  const values = items.map(({ props }) => props.value)

  useLayoutEffect(() => {
    setListed(true)
    return () => setListed(false)
  }, [setListed])
  // What was searched for is picked by Enter alone.
  useLayoutEffect(() => {
    const [first] = values
    if (!query || first === undefined) return
    setActive(active => (active && values.includes(active.value) ? active : { value: first, id: `${listId}-0` }))
    // oxlint-disable-next-line react/exhaustive-deps -- the values' text says when the list is another one
  }, [values.join('\0')])

  return (
    <div role="listbox" aria-label="GIFs" id={listId} {...stylex.props(gifStyles.columns)}>
      {[0, 1].map(column => (
        <div key={column} role="presentation" {...stylex.props(gifStyles.column)}>
          {items.map(
            (item, index) =>
              columns[index] === column && (
                <PlaceContext
                  key={item.key}
                  value={{ id: `${listId}-${index}`, column, position: index + 1, count: items.length }}
                >
                  {item}
                </PlaceContext>
              ),
          )}
        </div>
      ))}
    </div>
  )
}

type GifPickerItemProps = {
  readonly value: string
  readonly src: string
  readonly still: string
  readonly width: number
  readonly height: number
  readonly label: string
}

export function GifPickerItem({ value, src, still, width, height, label }: GifPickerItemProps) {
  const { active, setActive, reduceMotion, select } = usePicker('GifPickerItem')
  const place = useContext(PlaceContext)
  const isActive = active !== undefined && active.id === place?.id
  return (
    <ButtonRoot
      id={place?.id}
      role="option"
      tabIndex={-1}
      aria-selected={isActive}
      aria-label={label || 'GIF'}
      aria-posinset={place?.position}
      aria-setsize={place?.count}
      data-gif-item=""
      data-value={value}
      data-column={place?.column}
      data-active={isActive ? '' : undefined}
      onClick={() => select(value)}
      onPointerMove={() => place && !isActive && setActive({ value, id: place.id })}
      className={item}
      style={width > 0 && height > 0 ? { aspectRatio: `${width} / ${height}` } : undefined}
    >
      <img
        src={reduceMotion ? still : src}
        alt=""
        width={width}
        height={height}
        loading="lazy"
        fetchPriority="high" // else it waits for the open streams
        draggable={false}
        {...stylex.props(gifStyles.image)}
      />
    </ButtonRoot>
  )
}

const { className: searchField } = stylex.props(typography.input, pickerSearchStyles.field)
const { className: contentClass } = stylex.props(gifStyles.content)
const { className: item } = stylex.props(gifStyles.item)
