import { isRecord } from '#core/json-schema.ts'
import { Checkbox, MwCheckboxIndicator } from '#design/choices/checkbox.tsx'
import { MwSelectContent, MwSelectItem, MwSelectTrigger, Select } from '#design/choices/select.tsx'
import { Field, MwFieldLabel } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { Textarea } from '#design/fields/textarea.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { Callout, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'
import type { PartRenderer, SurfaceContext } from '../surface-context.ts'
import { NumberField } from './number-field.tsx'

export const fieldParts = ({ edit, pathOf, resolve, string }: SurfaceContext) =>
  ({
    Input: (component, base) => {
      const { label, value, placeholder, required, minLength, maxLength, sensitive, secret, multiline } = component
      const path = pathOf(value, base)
      const text = string(value, base)
      const isSecret = secret === true
      const isSensitive = sensitive === true
      const shared = {
        ...(path === undefined ? { defaultValue: text } : { value: text ?? '' }),
        onValueChange: (typed: string) => {
          if (path !== undefined) edit(path, typed, { isPrivate: isSecret || isSensitive })
        },
        placeholder: string(placeholder, base),
        required: required === true,
        minLength: finite(minLength),
        maxLength: finite(maxLength),
        'data-agent-secret': isSensitive ? '' : undefined,
      }
      return (
        <Field>
          <MwFieldLabel>{string(label, base)}</MwFieldLabel>
          {multiline === true && !isSecret ? (
            <Textarea {...shared} />
          ) : (
            <Input {...shared} {...(isSecret && { type: 'password', autoComplete: 'off' })} />
          )}
        </Field>
      )
    },
    Select: ({ label, value, options }, base) => {
      if (!isChoiceList(options)) {
        return (
          <Callout role="alert">
            <MwCalloutTitle>These choices are unavailable</MwCalloutTitle>
            <MwCalloutDescription>The field needs a bounded list of distinct named choices.</MwCalloutDescription>
          </Callout>
        )
      }
      const path = pathOf(value, base)
      const selected = string(value, base) ?? null
      return (
        <Field>
          <MwFieldLabel>{string(label, base)}</MwFieldLabel>
          <Select
            {...(path === undefined ? { defaultValue: selected } : { value: selected })}
            onValueChange={chosen => {
              if (path !== undefined && chosen !== null) edit(path, chosen)
            }}
            placeholder="Choose a value"
          >
            <MwSelectTrigger />
            <MwSelectContent>
              {options.map(option => (
                <MwSelectItem key={option.value} value={option.value}>
                  {option.label}
                </MwSelectItem>
              ))}
            </MwSelectContent>
          </Select>
        </Field>
      )
    },
    NumberInput: (component, base) => {
      const path = pathOf(component.value, base)
      return (
        <NumberField
          label={string(component.label, base)}
          path={path}
          value={resolve(component.value, base)}
          placeholder={string(component.placeholder, base)}
          description={string(component.description, base)}
          min={finite(component.min)}
          max={finite(component.max)}
          step={finite(component.step)}
          required={component.required === true}
          onChange={path === undefined ? undefined : number => edit(path, number)}
        />
      )
    },
    Checkbox: ({ label, checked }, base) => {
      const path = pathOf(checked, base)
      return (
        <Field>
          <MwFieldLabel>
            <MwRow as="span" wrap={false}>
              <Checkbox
                {...(path === undefined
                  ? { defaultChecked: checked === true }
                  : { checked: resolve(checked, base) === true, onCheckedChange: isChecked => edit(path, isChecked) })}
              >
                <MwCheckboxIndicator />
              </Checkbox>
              {string(label, base)}
            </MwRow>
          </MwFieldLabel>
        </Field>
      )
    },
  }) satisfies Record<string, PartRenderer>

const finite = (value: unknown) => (Number.isFinite(value) ? (value as number) : undefined)

const MOST_CHOICES = 100

type NamedChoice = { readonly value: string; readonly label: string }

function isChoiceList(options: unknown): options is readonly NamedChoice[] {
  if (!Array.isArray(options) || options.length === 0 || options.length > MOST_CHOICES) return false
  const isNamed = (option: unknown) =>
    isRecord(option) && typeof option.value === 'string' && typeof option.label === 'string'
  return options.every(isNamed) && new Set(options.map(({ value }: NamedChoice) => value)).size === options.length
}
