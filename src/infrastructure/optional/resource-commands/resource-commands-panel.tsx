import * as stylex from '@stylexjs/stylex'
import { useState } from 'react'
import { OutlineButton, QuietButton, SmallButton } from '#design/button/button.tsx'
import { LabelledField } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { Callout, MwCalloutDescription } from '#design/notices/callout.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { MwHeading } from '#design/type/heading.tsx'
import { Note } from '#design/type/text.tsx'
import { OperationHistory } from '../../views/resource-state/operation-history.tsx'
import type { CommandsPanelProps } from '../../views/workspace/views-workspace-props.ts'
import { CommandFormSection } from './command-form-section.tsx'
import { CommandAvailabilityNotice, CommandFailureNotice, CommandPermissions } from './command-notices.tsx'
import { CommandPicker } from './command-picker.tsx'
import { type CommandCatalogPages, useCommandCatalog } from './use-command-catalog.ts'

/** What a resource's connection lets people do with it, one command at a time. */
export const ResourceCommandsPanel = (props: CommandsPanelProps) => <Panel key={props.nodeId} {...props} />

function Panel(props: CommandsPanelProps) {
  const { nodeId, name, gateway, onClose } = props
  const pages = useCommandCatalog(nodeId, gateway)
  return (
    <section aria-label={`${name} resource commands`} {...stylex.props(styles.panel)}>
      <header {...stylex.props(styles.header)}>
        <MwHeading>{`${name} commands`}</MwHeading>
        <QuietButton onClick={onClose}>Back to workspace</QuietButton>
      </header>
      <OperationHistory nodeId={nodeId} label={name} read={gateway.history} />
      <Note>
        These controls use this resource’s discovered command schemas. Running a read does not change the resource.
        Changes require review.
      </Note>
      <CommandSearch loading={pages.loading} onSearch={pages.search} />
      <CommandPage {...props} pages={pages} />
    </section>
  )
}

type SearchProps = { readonly loading: boolean; readonly onSearch: (text: string) => Promise<void> }

const MAX_QUERY = 200

function CommandSearch({ loading, onSearch }: SearchProps) {
  const [query, setQuery] = useState('')
  return (
    <form
      {...stylex.props(styles.search)}
      onSubmit={event => {
        event.preventDefault()
        void onSearch(query)
      }}
    >
      <LabelledField label="Find resource commands" {...stylex.props(styles.searchField)}>
        <Input value={query} maxLength={MAX_QUERY} onValueChange={setQuery} />
      </LabelledField>
      <OutlineButton type="submit" disabled={loading}>
        Search commands
      </OutlineButton>
    </form>
  )
}

type PageProps = CommandsPanelProps & { readonly pages: CommandCatalogPages }

function CommandPage({ nodeId, name, gateway, connectionAction, pages }: PageProps) {
  const { loading, error, catalog, applied, selected, select, retry, loadPrevious, loadNext } = pages
  if (loading) {
    return <Note role="status">Loading resource commands…</Note>
  }
  if (error) return <CommandFailureNotice failure={error} connectionAction={connectionAction} onRetry={retry} />
  if (!catalog) return null
  const command = catalog.operations.find(({ id }) => id === selected)
  const { binding } = catalog
  return (
    <>
      <CommandAvailabilityNotice catalog={catalog} onRetry={retry} />
      <CommandPicker {...{ catalog, selected, applied }} onSelect={select} />
      {(loadPrevious || loadNext) && (
        <MwRow gap={2}>
          {loadPrevious && <PageButton onClick={loadPrevious}>Previous commands</PageButton>}
          {loadNext && <PageButton onClick={loadNext}>Next commands</PageButton>}
        </MwRow>
      )}
      {command && <CommandPermissions {...command} />}
      {command?.executionPolicy?.mode === 'blocked' && (
        <Callout variant="warning">
          <MwCalloutDescription>{command.executionPolicy.reason}</MwCalloutDescription>
        </Callout>
      )}
      {command && command.executionPolicy?.mode !== 'blocked' && (
        <CommandFormSection
          key={JSON.stringify([command.id, command.version, binding])}
          {...{ nodeId, name, gateway, connectionAction, command, binding }}
        />
      )}
    </>
  )
}

type PageButtonProps = { readonly onClick: () => Promise<void>; readonly children: string }

const PageButton = ({ onClick, children }: PageButtonProps) => (
  <SmallButton onClick={() => void onClick()}>{children}</SmallButton>
)

const styles = stylex.create({
  panel: { display: 'grid', gap: spaceTokens.size4, gridTemplateColumns: 'minmax(0, 1fr)', minWidth: 0 },
  header: {
    alignItems: 'center',
    display: 'flex',
    flexWrap: 'wrap',
    gap: spaceTokens.size2,
    justifyContent: 'space-between',
  },
  search: { alignItems: 'end', display: 'flex', flexWrap: 'wrap', gap: spaceTokens.size2 },
  searchField: { flexBasis: '16rem', flexGrow: 1, maxWidth: '36rem', minWidth: 0 },
})
