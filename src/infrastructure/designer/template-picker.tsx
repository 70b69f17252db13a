import * as stylex from '@stylexjs/stylex'
import { useRef, useState } from 'react'
import { Button, OutlineButton } from '#design/button/button.tsx'
import { Card } from '#design/card/card.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwSidebarMenuItem } from '#design/sidebar/sidebar-menu-item.tsx'
import { MwSidebarMenu, MwSidebarMenuButton } from '#design/sidebar/sidebar-menu.tsx'
import { MwSidebar, MwSidebarGroup, MwSidebarGroupLabel, MwSidebarNav } from '#design/sidebar/sidebar.tsx'
import { hairlines } from '#design/styles/hairlines.ts'
import { colorTokens, spaceTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'
import { Caption, MutedText, Text } from '#design/type/text.tsx'
import { connectionLabel } from '../design/connection-label.ts'
import type { DesignNode } from '../design/design-graph.ts'
import type { ResourceNodeType } from '../design/resource-types.ts'
import { type CatalogEntry, type CatalogSection, findEntries, templateTypeIcon } from './catalog-entries.ts'
import { TemplatePreview } from './template-preview.tsx'

type TemplatePickerProps = {
  readonly onAddResource: (type: ResourceNodeType, kind: string | undefined, label: string) => void
  readonly onAddPattern: (templateId: string) => void
  readonly initialSection?: CatalogSection
  /** Only what can be connected from it is offered. */
  readonly connectFrom?: DesignNode
}

const sections = [
  { id: 'templates', label: 'Templates', icon: 'grid' },
  { id: 'resources', label: 'Resources', icon: 'plus' },
] as const

/** The catalog of what can be added, with a preview of what is chosen. */
export function TemplatePicker(props: TemplatePickerProps) {
  const { initialSection = 'templates', connectFrom } = props
  const [section, setSection] = useState<CatalogSection>(connectFrom ? 'resources' : initialSection)
  const [chosen, setChosen] = useState('')
  const [search, setSearch] = useState('')
  const searchField = useRef<HTMLInputElement>(null)
  const entries = findEntries(section, search, connectFrom)
  const shown = entries.find(({ id }) => id === chosen) ?? entries[0]
  const unit = entries.length === 1 ? section.slice(0, -1) : section
  const clearSearch = () => {
    setSearch('')
    searchField.current?.focus() // the button goes
  }

  return (
    <div className={`infra-template-picker ${picker}`}>
      <MwSidebar fluid aria-label="Infrastructure catalog" {...stylex.props(styles.catalog)}>
        <div {...stylex.props(styles.head)}>
          {!connectFrom && (
            <MwSidebarMenu>
              {sections.map(({ id, label, icon }) => (
                <MwSidebarMenuItem key={id}>
                  <MwSidebarMenuButton
                    isActive={id === section}
                    aria-current={id === section ? 'page' : undefined}
                    onClick={() => {
                      setSection(id)
                      setChosen('')
                      setSearch('')
                    }}
                  >
                    <MwIcon name={icon} size="small" /> {label}
                  </MwSidebarMenuButton>
                </MwSidebarMenuItem>
              ))}
            </MwSidebarMenu>
          )}
          <Input
            ref={searchField}
            type="search"
            aria-label={`Search ${section}`}
            placeholder={`Search ${section}…`}
            value={search}
            onValueChange={setSearch}
          />
        </div>
        <Choices section={section} entries={entries} shown={shown} onChoose={setChosen} />
        <Caption {...stylex.props(styles.count)}>
          {entries.length} {unit}
        </Caption>
      </MwSidebar>
      <section aria-label="Selection preview" {...stylex.props(styles.selection)}>
        {shown ? (
          <ChosenEntry {...props} entry={shown} />
        ) : (
          <>
            <Text as="h3" variant="title">
              Find a starting point
            </Text>
            <MutedText as="p">Search for what your app needs, or clear your search to browse {section}.</MutedText>
            {search && (
              <OutlineButton {...stylex.props(styles.start)} onClick={clearSearch}>
                Clear search
              </OutlineButton>
            )}
          </>
        )}
      </section>
    </div>
  )
}

type ChoicesProps = {
  readonly section: CatalogSection
  readonly entries: readonly CatalogEntry[]
  readonly shown: CatalogEntry | undefined
  readonly onChoose: (id: string) => void
}

function Choices({ section, entries, shown, onChoose }: ChoicesProps) {
  const groups = [...new Set(entries.map(({ group }) => group))]
  return (
    <MwSidebarNav aria-label={`Infrastructure ${section}`}>
      {groups.map(group => (
        <MwSidebarGroup key={group} role="group" aria-label={group}>
          <MwSidebarGroupLabel>{group}</MwSidebarGroupLabel>
          <MwSidebarMenu>
            {entries
              .filter(entry => entry.group === group)
              .map(entry => (
                <MwSidebarMenuItem key={entry.id}>
                  <MwSidebarMenuButton
                    isActive={entry === shown}
                    aria-current={entry === shown ? 'page' : undefined}
                    onClick={() => onChoose(entry.id)}
                  >
                    <MwIcon name={templateTypeIcon(entry.type)} size="small" /> {entry.label}
                  </MwSidebarMenuButton>
                </MwSidebarMenuItem>
              ))}
          </MwSidebarMenu>
        </MwSidebarGroup>
      ))}
      {entries.length === 0 && (
        <MutedText as="p" role="status">
          No matching {section}. Try a different search.
        </MutedText>
      )}
    </MwSidebarNav>
  )
}

const LATER = 'Adds to your design. Build it when you’re ready.'

function ChosenEntry(props: TemplatePickerProps & { readonly entry: CatalogEntry }) {
  const { entry, connectFrom, onAddPattern, onAddResource } = props
  const { template, type, kind, label } = entry
  return (
    <>
      <div {...stylex.props(styles.content)}>
        <Caption>{entry.group}</Caption>
        <Text as="h3" variant="title">
          {label}
        </Text>
        <MutedText as="p">{entry.description}</MutedText>
        {template ? (
          <>
            <TemplatePreview template={template} />
            <Note title="Good for">{template.when}</Note>
            <Note title="Plan for">{template.tradeoffs[0]}</Note>
          </>
        ) : (
          <>
            <Card variant="placeholder" {...stylex.props(styles.card)}>
              <MwIcon name={templateTypeIcon(type)} /> {label}
            </Card>
            {connectFrom ? (
              <Note title={`Connect from ${connectFrom.name}`}>
                {`${connectFrom.name} ${connectionLabel(connectFrom.type, type)} this resource. You can name and configure it next.`}
              </Note>
            ) : (
              <Note title="Build on your design">
                Add this resource, give it a name, and connect it to the parts of your app that use it. Chat can help
                you work out the details.
              </Note>
            )}
          </>
        )}
      </div>
      <footer {...stylex.props(hairlines.above, styles.footer)}>
        <div {...stylex.props(styles.summary)}>
          <Text variant="label">
            {template
              ? `${template.nodes.length} connected resources`
              : connectFrom
                ? 'One resource and its connection'
                : 'One resource'}
          </Text>
          <Caption>{template?.unavailableReason ? 'Adds a design only. Hosting is not available yet.' : LATER}</Caption>
        </div>
        <Button onClick={() => (template ? onAddPattern(template.id) : onAddResource(type, kind, label))}>
          <MwIcon name="plus" /> {template ? 'Add template' : connectFrom ? 'Add and connect' : 'Add resource'}
        </Button>
      </footer>
    </>
  )
}

const Note = ({ title, children }: { readonly title: string; readonly children: string | undefined }) => (
  <div>
    <Text as="h4" variant="label">
      {title}
    </Text>
    <MutedText as="p">{children}</MutedText>
  </div>
)

const NARROW = '@media (max-width: 48rem)'

const styles = stylex.create({
  picker: {
    display: 'grid',
    flexGrow: 1,
    gridTemplateColumns: { default: 'minmax(13rem, 17rem) minmax(0, 1fr)', [NARROW]: 'minmax(0, 1fr)' },
    gridTemplateRows: { default: 'minmax(0, 1fr)', [NARROW]: 'minmax(10rem, 2fr) minmax(0, 3fr)' },
    minHeight: 0,
  },
  catalog: { minHeight: 0 },
  head: {
    display: 'grid',
    gap: spaceTokens.size3,
    paddingBlockStart: spaceTokens.size4,
    paddingInline: spaceTokens.size4,
  },
  count: { paddingBlock: spaceTokens.size2, paddingInline: spaceTokens.size6 },
  selection: {
    borderBlockStartColor: colorTokens.borderDefault,
    borderBlockStartStyle: { default: 'none', [NARROW]: 'solid' },
    borderBlockStartWidth: strokeTokens.widthHairline,
    borderInlineStartColor: colorTokens.borderDefault,
    borderInlineStartStyle: { default: 'solid', [NARROW]: 'none' },
    borderInlineStartWidth: strokeTokens.widthHairline,
    display: 'flex',
    flexDirection: 'column',
    minHeight: 0,
    minWidth: 0,
  },
  content: {
    alignContent: 'start',
    display: 'grid',
    flexGrow: 1,
    gap: spaceTokens.size3,
    overflowY: 'auto',
    padding: spaceTokens.size4,
  },
  card: {
    alignItems: 'center',
    display: 'flex',
    gap: spaceTokens.size2,
    justifyContent: 'center',
    padding: spaceTokens.size6,
  },
  footer: {
    alignItems: 'center',
    display: 'flex',
    flexWrap: 'wrap',
    gap: spaceTokens.size3,
    padding: spaceTokens.size4,
  },
  summary: { display: 'grid', flexGrow: 1, flexBasis: 0, minWidth: '10rem' },
  start: { alignSelf: 'start' },
})

const { className: picker } = stylex.props(styles.picker)
