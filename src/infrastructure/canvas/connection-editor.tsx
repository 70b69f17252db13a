import { useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { OptionSelect } from '#design/choices/option-select.tsx'
import { Field, MwFieldLabel } from '#design/fields/field.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Meta } from '#design/type/text.tsx'
import type { DesignEdge, DesignGraph, DesignNode } from '../design/design-graph.ts'
import type { DesignAction } from '../design/design-reducer.ts'
import { connectionEditorChoices, connectionHelp } from './connection-choices.ts'
import { ConnectionEvidence } from './connection-evidence.tsx'
import { InspectorHeader } from './inspector.tsx'

type ConnectionEditorProps = {
  readonly graph: DesignGraph
  readonly edge: DesignEdge
  readonly readOnly: boolean
  readonly dispatch: (action: DesignAction) => void
  readonly onClose: () => void
}

/** Gives a planned connection other ends, or removes it. */
export function ConnectionEditor({ graph, edge, readOnly, dispatch, onClose }: ConnectionEditorProps) {
  const [from, setFrom] = useState(edge.from)
  const [to, setTo] = useState(edge.to)
  const choices = connectionEditorChoices(graph, edge, from, to)
  const { source, targets, destination, changed } = choices
  const help = connectionHelp(edge, choices, graph.nodes)
  const canUpdate = !readOnly && source && destination && changed

  return (
    <>
      <InspectorHeader icon="link" title="Connection" closeLabel="Close connection details" onClose={onClose} />
      <ConnectionEvidence edge={edge} />
      <MwStack
        as="form"
        className="infra-form"
        gap={4}
        onSubmit={event => {
          event.preventDefault()
          if (!canUpdate) return
          dispatch({ type: 'reconnect', id: edge.id, from, to })
          onClose()
        }}
      >
        <ResourceSelect
          id="infra-connection-from"
          label="From"
          value={from}
          nodes={graph.nodes}
          disabled={readOnly}
          onChoose={next => {
            setFrom(next)
            setTo('')
          }}
        />
        <ResourceSelect
          id="infra-connection-to"
          label="To"
          value={destination ? to : ''}
          nodes={targets}
          disabled={readOnly || !source}
          onChoose={setTo}
        />
        {help && (
          <Meta as="p" className="infra-help">
            {help}
          </Meta>
        )}
        {!readOnly && (
          <MwRow gap={2}>
            <Button type="submit" disabled={!canUpdate}>
              Update connection
            </Button>
            <Button
              variant="ghost"
              tone="destructive"
              onClick={() => {
                dispatch({ type: 'disconnect', id: edge.id })
                onClose()
              }}
            >
              <MwIcon name="close" /> Remove connection
            </Button>
          </MwRow>
        )}
      </MwStack>
    </>
  )
}

type ResourceSelectProps = {
  readonly id: string
  readonly label: string
  readonly value: string
  readonly nodes: readonly DesignNode[]
  readonly disabled: boolean
  readonly onChoose: (id: string) => void
}

const ResourceSelect = ({ id, label, value, nodes, disabled, onChoose }: ResourceSelectProps) => (
  <Field>
    <MwFieldLabel htmlFor={id}>{label}</MwFieldLabel>
    <OptionSelect
      id={id}
      label={label}
      placeholder="Choose a resource"
      options={nodes.map(node => ({ value: node.id, label: node.name || 'Unnamed resource' }))}
      value={value || null}
      disabled={disabled}
      onChoose={onChoose}
    />
  </Field>
)
