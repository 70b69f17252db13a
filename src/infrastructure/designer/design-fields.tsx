import { OptionSelect } from '#design/choices/option-select.tsx'
import { MwSelectContent, MwSelectItem, MwSelectTrigger, MwSelectValue, Select } from '#design/choices/select.tsx'
import { Field, MwFieldDescription, MwFieldLabel, MwFieldset } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { Textarea } from '#design/fields/textarea.tsx'
import { type DesignNode, MAX_NAME_LENGTH, MAX_SETTING_LENGTH } from '../design/design-graph.ts'
import { designIssues } from '../design/design-issues.ts'
import type { DesignAction } from '../design/design-reducer.ts'
import { type ConfigField, MAX_DETAIL_LENGTH, resourceConfigFields } from '../design/resource-config.ts'
import { typeSetting } from '../design/resource-setting.ts'
import { FieldIssue } from './field-issue.tsx'

type DesignFieldsProps = {
  readonly node: DesignNode
  readonly readOnly: boolean
  readonly dispatch: (action: DesignAction) => void
  /** The id of the sentence that says what saving does. */
  readonly describedBy: string
}

export function DesignFields({ node, readOnly, dispatch, describedBy }: DesignFieldsProps) {
  const { id, type, name, setting, config = {} } = node
  const issues = designIssues({ nodes: [node] })
  const issueOf = (field: 'name' | 'setting') => issues.find(issue => issue.field === field)?.message
  return (
    <MwFieldset>
      <Field data-setting="infra-resource-name">
        <MwFieldLabel htmlFor="infra-resource-name">Name</MwFieldLabel>
        <Input
          id="infra-resource-name"
          autoFocus
          aria-label="Resource name"
          value={name}
          maxLength={MAX_NAME_LENGTH}
          required
          disabled={readOnly}
          aria-invalid={issueOf('name') !== undefined}
          onValueChange={next => dispatch({ type: 'configure', id, name: next, setting })}
        />
        <FieldIssue message={issueOf('name')} />
      </Field>
      {resourceConfigFields(type).map(field => (
        <DetailField
          key={field.key}
          field={field}
          value={config[field.key] ?? ''}
          issue={issues.find(issue => issue.field === 'config' && issue.key === field.key)?.message}
          disabled={readOnly}
          onChange={value => dispatch({ type: 'configure-field', id, key: field.key, value })}
        />
      ))}
      <SettingField
        node={node}
        disabled={readOnly}
        describedBy={describedBy}
        issue={issueOf('setting')}
        onChange={next => dispatch({ type: 'configure', id, name, setting: next })}
      />
    </MwFieldset>
  )
}

type DetailFieldProps = {
  readonly field: ConfigField
  readonly value: string
  readonly issue: string | undefined
  readonly disabled: boolean
  readonly onChange: (value: string) => void
}

function DetailField({ field, value, issue, disabled, onChange }: DetailFieldProps) {
  const { key, label, hint } = field
  const id = `infra-config-${key}`
  const description = key === 'pages' ? 'One page per line. A name is enough; add a path if you know it.' : hint
  return (
    <Field data-setting={id}>
      <MwFieldLabel htmlFor={id}>{label}</MwFieldLabel>
      <DetailControl id={id} field={field} value={value} issue={issue} disabled={disabled} onChange={onChange} />
      {description && <MwFieldDescription>{description}</MwFieldDescription>}
      <FieldIssue message={issue} />
    </Field>
  )
}

function DetailControl({ id, field, value, issue, disabled, onChange }: DetailFieldProps & { readonly id: string }) {
  const { key, kind, options, placeholder, min, max } = field
  if (options) {
    return (
      <OptionSelect
        id={id}
        label={field.label}
        placeholder="Decide in chat"
        options={options.map(option => ({ value: option, label: option }))}
        value={value || null}
        disabled={disabled}
        onChoose={onChange}
      />
    )
  }
  if (kind === 'textarea') {
    return (
      <Textarea
        id={id}
        rows={3}
        maxLength={MAX_DETAIL_LENGTH}
        placeholder={key === 'pages' ? 'Home\nPhoto library\nAccount settings' : placeholder}
        value={value}
        disabled={disabled}
        onValueChange={onChange}
      />
    )
  }
  return (
    <Input
      id={id}
      type={kind === 'number' ? 'number' : 'text'}
      min={min}
      max={max}
      maxLength={MAX_DETAIL_LENGTH}
      placeholder={placeholder}
      value={value}
      disabled={disabled}
      aria-invalid={issue !== undefined}
      onValueChange={onChange}
    />
  )
}

type SettingFieldProps = Omit<DetailFieldProps, 'field' | 'value'> & {
  readonly node: DesignNode
  readonly describedBy: string
}

function SettingField({ node: { type, setting }, disabled, describedBy, issue, onChange }: SettingFieldProps) {
  const control = typeSetting(type)
  if (!control) return null
  const { label, kind, options, min, max } = control
  const id = 'infra-resource-setting'
  const shared = { id, 'aria-label': label, 'aria-describedby': describedBy, 'aria-invalid': issue !== undefined }
  const isCustom = setting !== '' && options?.every(({ value }) => value !== setting)
  return (
    <Field data-setting={id}>
      <MwFieldLabel htmlFor={id}>{label}</MwFieldLabel>
      {options ? (
        <Select value={setting || null} disabled={disabled} onValueChange={next => onChange(next ?? '')}>
          <MwSelectTrigger {...shared}>
            <MwSelectValue placeholder="Choose an option" />
          </MwSelectTrigger>
          <MwSelectContent>
            {isCustom && <MwSelectItem value={setting}>Custom</MwSelectItem>}
            {options.map(option => (
              <MwSelectItem key={option.value} value={option.value}>
                {option.label}
              </MwSelectItem>
            ))}
          </MwSelectContent>
        </Select>
      ) : (
        <Input
          {...shared}
          type={kind === 'number' ? 'number' : 'text'}
          min={min}
          max={max}
          maxLength={MAX_SETTING_LENGTH}
          required
          value={setting}
          disabled={disabled}
          onValueChange={onChange}
        />
      )}
      <FieldIssue message={issue} />
    </Field>
  )
}
