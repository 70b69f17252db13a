import * as stylex from '@stylexjs/stylex'
import { useId, useState } from 'react'
import { Button, QuietButton, SmallButton } from '#design/button/button.tsx'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, Text } from '#design/type/text.tsx'
import { FieldIssue } from './field-issue.tsx'
import { Inspector, InspectorHeader } from '../canvas/inspector.tsx'
import type { DesignNode } from '../design/design-graph.ts'
import { designIssues } from '../design/design-issues.ts'
import type { DesignAction } from '../design/design-reducer.ts'
import { resourceTypeInfo } from '../design/resource-types.ts'
import { TrashIcon } from '../views/workspace/trash-icon.tsx'
import { DesignFields } from './design-fields.tsx'
import { DetailsSummary } from './details-summary.tsx'

/** So that bots read what these details are for. */
const resourceDesign = defineComponent({
  name: 'resource-design',
  state: () => ({}),
  api: () => ({}),
  slots: define => ({ root: define({}), description: define({}) }),
  agent: { actions: [], shown: () => true },
})
const Design = bindParts(resourceDesign, { root: 'div', description: 'div' })

type ResourceDetailsProps = {
  readonly node: DesignNode
  readonly startsEditing?: boolean
  readonly readOnly: boolean
  readonly dispatch: (action: DesignAction) => void
  readonly onClose: () => void
}

/** What the design says of one resource. Every change is an edit of the design at once. */
export function ResourceDetails(props: ResourceDetailsProps) {
  const { node, startsEditing = false, readOnly, dispatch, onClose } = props
  const [editing, setEditing] = useState(startsEditing)
  const explanation = useId()
  const { label } = resourceTypeInfo(node.type)
  const [firstIssue] = designIssues({ nodes: [node] })
  return (
    <Inspector aria-label={`${node.name.trim() || label} details`}>
      <InspectorHeader
        title={node.name || 'Untitled resource'}
        subtitle={label}
        closeLabel="Close resource details"
        onClose={onClose}
      />
      <Design.Root aria-label="Design details" {...stylex.props(styles.design)}>
        <Design.Description {...stylex.props(styles.description)}>
          <Text as="h3" variant="label">
            Design details
          </Text>
          <Meta as="p" id={explanation}>
            Saving these details updates your design, not running resources.
          </Meta>
        </Design.Description>
        {editing ? (
          <QuietButton onClick={() => setEditing(false)}>Done editing</QuietButton>
        ) : (
          !readOnly && (
            <SmallButton aria-describedby={explanation} onClick={() => setEditing(true)}>
              Edit details
            </SmallButton>
          )
        )}
      </Design.Root>
      {editing ? (
        <DesignFields node={node} readOnly={readOnly} dispatch={dispatch} describedBy={explanation} />
      ) : (
        <>
          <DetailsSummary node={node} />
          <FieldIssue message={firstIssue?.message} />
        </>
      )}
      {!readOnly && (
        <Button
          variant="ghost"
          tone="destructive"
          {...stylex.props(styles.remove)}
          onClick={() => {
            dispatch({ type: 'remove', id: node.id })
            onClose()
          }}
        >
          <TrashIcon /> Remove resource
        </Button>
      )}
    </Inspector>
  )
}

const styles = stylex.create({
  design: { alignItems: 'start', display: 'flex', flexWrap: 'wrap', gap: spaceTokens.size3 },
  description: { flexBasis: '11rem', flexGrow: 1, minWidth: 0 },
  remove: { alignSelf: 'start' },
})
