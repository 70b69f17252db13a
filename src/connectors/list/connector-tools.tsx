import type { ReactNode } from 'react'
import { Disclosure, MwDisclosurePanel, MwDisclosureTrigger } from '#design/layout/disclosure.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { Meta, Text } from '#design/type/text.tsx'
import type { ConnectorRowData, ConnectorTool } from '../connector-source.ts'

/** What bots and threads can do with a connector. */
export function ConnectorTools({ name, protocol, tools, agentCard }: ConnectorRowData) {
  if (protocol === 'a2a') {
    const { description, skills = [] } = agentCard ?? {}
    if (!description && skills.length === 0) return null
    return (
      <Folded label={`Skills from ${name}`}>
        {description && <Text as="p">{description}</Text>}
        {skills.length > 0 && (
          <NamedList
            label="Skills"
            listName={`${name} skills`}
            entries={skills.map(skill => ({ ...skill, key: skill.id }))}
          />
        )}
      </Folded>
    )
  }
  if (tools.length === 0) return null
  const reads = tools.filter(({ readOnly }) => readOnly === true)
  const others = tools.filter(({ readOnly }) => readOnly !== true)
  return (
    <Folded label={`Tools from ${name}`}>
      {reads.length > 0 && <ToolGroup label="Reads" listName={`${name} reads`} tools={reads} />}
      {others.length > 0 &&
        (reads.length > 0 ? (
          <ToolGroup label="Changes" listName={`${name} changes`} tools={others} />
        ) : (
          <ToolGroup label="Tools" listName={`${name} tools`} tools={others} />
        ))}
    </Folded>
  )
}

const Folded = ({ label, children }: { readonly label: string; readonly children: ReactNode }) => (
  <Disclosure>
    <MwDisclosureTrigger>{label}</MwDisclosureTrigger>
    <MwDisclosurePanel>
      <MwStack gap={3}>{children}</MwStack>
    </MwDisclosurePanel>
  </Disclosure>
)

type ToolGroupProps = { readonly label: string; readonly listName: string; readonly tools: readonly ConnectorTool[] }

const ToolGroup = ({ tools, ...rest }: ToolGroupProps) => (
  <NamedList {...rest} entries={tools.map(tool => ({ ...tool, key: tool.name }))} />
)

type NamedListProps = {
  readonly label: string
  /** For screen readers. */
  readonly listName: string
  readonly entries: readonly { readonly key: string; readonly name: string; readonly description?: string }[]
}

const NamedList = ({ label, listName, entries }: NamedListProps) => (
  <MwStack gap={2}>
    <Meta as="h4">
      {label} · {entries.length}
    </Meta>
    <MwStack as="ul" gap={2} padding={0} aria-label={listName}>
      {entries.map(({ key, name, description }) => (
        <MwStack as="li" key={key} gap={0}>
          <Text variant="code">{name}</Text>
          {description && <Meta>{description}</Meta>}
        </MwStack>
      ))}
    </MwStack>
  </MwStack>
)
