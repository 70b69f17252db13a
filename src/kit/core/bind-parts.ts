import {
  type ComponentPropsWithRef,
  createElement,
  type FunctionComponent,
  type JSX,
  type ReactNode,
  useContext,
  useId,
} from 'react'
import type { PartsAround } from './component-instance.ts'
import type { SlotPropSpec } from './declaration.ts'
import type { AnyFactory, OptionsOf, PartStateOf, SlotPropsOf } from './define-component.ts'
import type { AnyProps } from './merge-props.ts'
import { kindOf, scopesOf, sourceOf } from './part-scope.ts'
import type { StatefulProps } from './render-element.ts'
import { renderPart } from './render-part.ts'
import { useComponent } from './use-component.ts'

type Tag = keyof JSX.IntrinsicElements
type SlotTags<F extends AnyFactory> = { readonly [Slot in keyof F['slots']]?: Tag }
type PascalCase<Name> = Name extends `${infer Head}-${infer Tail}`
  ? `${Capitalize<Head>}${PascalCase<Tail>}`
  : Name extends string
    ? Capitalize<Name>
    : never

/** What a page passes to the element of a part. */
export type ElementProps<ElementTag, Own extends PropertyKey, State> = ElementTag extends Tag
  ? Omit<ComponentPropsWithRef<ElementTag>, Own | keyof StatefulProps> & StatefulProps<State>
  : { readonly children?: ReactNode }

type RootProps<F extends AnyFactory, ElementTag> = OptionsOf<F> &
  SlotPropsOf<F, 'root'> &
  ElementProps<ElementTag, keyof OptionsOf<F> | keyof SlotPropsOf<F, 'root'>, PartStateOf<F, 'root'>> & {
    readonly debug?: boolean
  }
type SlotPartProps<F extends AnyFactory, Slot, ElementTag> = SlotPropsOf<F, Slot> &
  ElementProps<ElementTag, keyof SlotPropsOf<F, Slot>, PartStateOf<F, Slot>>

export type BoundParts<F extends AnyFactory, Tags> = {
  readonly Root: FunctionComponent<RootProps<F, Tags extends { readonly root: infer Own } ? Own : undefined>>
} & {
  readonly [Slot in Exclude<keyof Tags, 'root'> as PascalCase<Slot>]: FunctionComponent<
    SlotPartProps<F, Slot, Tags[Slot]>
  >
}

const NO_PROPS = {}

/** The React components of a kit component: its root, and one for each slot that gets a tag. */
export function bindParts<F extends AnyFactory, const Tags extends SlotTags<F>>(
  factory: F,
  tags: Tags,
): BoundParts<F, Tags> {
  const name = pascalCase(factory.name)
  const { root, ...others }: { readonly [slot: string]: Tag | undefined } = tags
  const parts: Record<string, FunctionComponent<AnyProps>> = { Root: named(name, bindRoot(factory, root)) }
  for (const [slot, tag] of Object.entries(others)) {
    if (tag) parts[pascalCase(slot)] = named(name + pascalCase(slot), bindSlot(factory, slot, tag, name))
  }
  return parts as unknown as BoundParts<F, Tags>
}

function bindRoot(factory: AnyFactory, tag: Tag | undefined): FunctionComponent<AnyProps> {
  const { context } = scopesOf(factory)
  const optionNames = new Set([...Object.keys(factory.options), 'debug'])
  if (!tag) {
    return props => {
      const [options] = split(props, optionNames)
      const { scope } = useComponent(factory, options as never)
      return createElement(context, { value: scope }, props.children as ReactNode)
    }
  }
  const slotPropNames = new Set(Object.keys(factory.slots.root?.props ?? {}))
  return props => {
    const [options, rest] = split(props, optionNames)
    const handle = useComponent(factory, options as never)
    const [slotProps, elementProps] = split(rest, slotPropNames)
    return renderPart(handle, 'root', slotProps, elementProps, tag)
  }
}

function bindSlot(factory: AnyFactory, slot: string, tag: Tag, component: string): FunctionComponent<AnyProps> {
  const { context } = scopesOf(factory)
  const specs = Object.entries(factory.slots[slot]?.props ?? {})
  const names = new Set(specs.map(([name]) => name))
  const idNames = specs.filter(([, spec]) => kindOf(spec) === 'id' && !sourceOf(spec)).map(([name]) => name)
  const keyName = specs.find(([, spec]) => kindOf(spec) === 'key')?.[0]
  const taken = specs.filter(([, spec]) => sourceOf(spec))
  const useOwnId = idNames.length > 0 ? useId : useNoId

  return props => {
    const ownId = useOwnId()
    const above = useContext(context)
    const [given, rest] = split(props, names)
    const slotProps: Record<string, unknown> = { ...given }
    for (const name of idNames) slotProps[name] ??= ownId
    if (keyName && above) slotProps.id ??= above.handle.instance.keyOf(props[keyName])
    for (const [name, spec] of taken) slotProps[name] ??= takeProp(component, slot, name, spec, above?.around)
    const elementProps = props.id === undefined ? rest : { ...rest, id: props.id }
    return renderPart(factory, slot, slotProps, elementProps, tag)
  }
}

const useNoId = () => undefined

/** The property of the enclosing part that the declaration names. */
function takeProp(component: string, slot: string, name: string, spec: SlotPropSpec, around?: PartsAround): unknown {
  const source = sourceOf(spec)
  const enclosing = source && around?.[source.slot]
  if (enclosing) return enclosing[source.property ?? name]
  if (!source?.isRequired) return undefined
  const inner = component + pascalCase(slot)
  throw new Error(`<${inner}> must be used inside <${component}${pascalCase(source.slot)}>.`)
}

/** Divides the properties into the named ones and the rest. */
function split(props: AnyProps, names: ReadonlySet<string>): [named: AnyProps, rest: AnyProps] {
  if (names.size === 0) return [NO_PROPS, props]
  const named: Record<string, unknown> = {}
  const rest: Record<string, unknown> = {}
  for (const name in props) (names.has(name) ? named : rest)[name] = props[name]
  return [named, rest]
}

const named = (displayName: string, part: FunctionComponent<AnyProps>) => Object.assign(part, { displayName })

const pascalCase = (name: string) => name.replace(/(^|-)(.)/g, (_, _dash, letter: string) => letter.toUpperCase())
