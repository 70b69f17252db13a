import {
  type ComponentPropsWithRef,
  createElement,
  type FunctionComponent,
  type JSX,
  type ReactNode,
  useContext,
  useId,
} from 'react'
import type { PartsAround } from '../declaring/component-instance.ts'
import type { SlotPropSpec } from '../declaring/declaration.ts'
import type { AnyFactory, OptionsOf, PartStateOf, SlotPropsOf } from '../declaring/define-component.ts'
import type { AnyProps } from './merge-props.ts'
import { kindOf, scopesOf, sourceOf } from '../parts/part-scope.ts'
import type { StatefulProps } from './render-element.ts'
import { useRenderedPart } from './use-rendered-part.ts'
import { useComponent, useMount } from './use-component.ts'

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
      const handle = useComponent(factory, pick(props, optionNames) as never)
      return createElement(context, { value: handle }, props.children as ReactNode)
    }
  }
  const slotPropNames = new Set(Object.keys(factory.slots.root?.props ?? {}))
  const taken = withoutId(optionNames.union(slotPropNames))
  return props => {
    const options = pick(props, optionNames)
    const mount = useMount(factory, options as never)
    const bound = { taken, mount, options }
    return useRenderedPart(mount.render(options), 'root', pick(props, slotPropNames), props, tag, bound)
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
  const bound = { taken: withoutId(names) }

  return props => {
    const ownId = useOwnId()
    const above = useContext(context)
    const slotProps: Record<string, unknown> = { ...pick(props, names) }
    for (const name of idNames) slotProps[name] ??= ownId
    if (keyName && above) slotProps.id ??= above.handle.instance.keyOf(props[keyName])
    for (const [name, spec] of taken) slotProps[name] ??= takeProp(component, slot, name, spec, above?.around)
    return useRenderedPart(factory, slot, slotProps, props, tag, bound)
  }
}

const useNoId = () => undefined

/** An id that the page gives is always the element's as well. */
const withoutId = (names: ReadonlySet<string>) => names.difference(new Set(['id']))

/** The property of the enclosing part that the declaration names. */
function takeProp(component: string, slot: string, name: string, spec: SlotPropSpec, around?: PartsAround): unknown {
  const source = sourceOf(spec)
  const enclosing = source && around?.[source.slot]
  if (enclosing) return enclosing[source.property ?? name]
  if (!source?.isRequired) return undefined
  const inner = component + pascalCase(slot)
  throw new Error(`<${inner}> must be used inside <${component}${pascalCase(source.slot)}>.`)
}

function pick(props: AnyProps, names: ReadonlySet<string>): AnyProps {
  let picked: Record<string, unknown> | undefined
  for (const name in props) {
    if (names.has(name)) (picked ??= {})[name] = props[name]
  }
  return picked ?? NO_PROPS
}

const named = (displayName: string, part: FunctionComponent<AnyProps>) => Object.assign(part, { displayName })

const pascalCase = (name: string) => name.replace(/(^|-)(.)/g, (_, _dash, letter: string) => letter.toUpperCase())
