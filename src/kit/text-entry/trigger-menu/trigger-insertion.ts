import type { NewToken } from '../token-input/token-value.ts'
import type { TriggerLevel } from './trigger-levels.ts'
import type { TriggerItem, TriggerRule } from './trigger-rule.ts'

/** What a chosen item becomes: a token where the editor takes them, else text. */
export function defaultTriggerInsertion(
  item: TriggerItem,
  { values, continued }: Pick<TriggerLevel, 'values' | 'continued'>,
  { char, type = 'mention' }: TriggerRule,
  { tokens = false, toKey }: { readonly tokens?: boolean; readonly toKey: (value: unknown) => string },
): string | NewToken {
  const trigger = continued ? '' : char
  const label = [item.label, ...Object.values(values)].join(' ')
  if (!tokens) return `${trigger}${label} `
  const hasArguments = Object.keys(values).length > 0
  return { type, value: toKey(item.value), label, data: { trigger, ...(hasArguments && { arguments: values }) } }
}

/** What is still asked for, as a hint beside the caret. */
export function argumentHint({ item, starts }: Pick<TriggerLevel, 'item' | 'starts'>, query: string): string {
  const next = starts.length - (query ? 0 : 1)
  const rest = item?.arguments?.slice(next) ?? []
  return rest.map(({ hint, name }) => hint ?? `<${name}>`).join(' ')
}
