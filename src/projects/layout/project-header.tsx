import * as stylex from '@stylexjs/stylex'
import { type Ref, useState } from 'react'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwPanelHeaderActions, MwPanelHeaderExtras, PanelHeader } from '#design/frame/panel-header.tsx'
import { MwShellHeader } from '#design/frame/shell-header.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { UnreadDot } from '#design/indicators/unread-dot.tsx'
import { MwMenuContent, MwMenuItem } from '#design/menus/menu.tsx'
import { MwTabsList, MwTabsTab, Tabs } from '#design/tabs/tabs.tsx'
import { MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { projectViewWords } from '../rows/project-words.ts'
import {
  type AddableView,
  addableProjectViews,
  type ProjectView,
  type ViewContents,
  visibleProjectViews,
} from './project-views.ts'

type ProjectHeaderProps = {
  readonly value: ProjectView
  readonly onChange: (view: ProjectView) => void
  readonly contents: ViewContents | undefined
  readonly added: readonly AddableView[]
  readonly onAdd?: (view: AddableView) => void
  /** How much waits for the viewer. */
  readonly waiting?: number
  /** Takes what stands before the tabs. */
  readonly lead?: Ref<HTMLDivElement>
  /** Takes what the open view does for its own, such as its search. */
  readonly actions?: Ref<HTMLDivElement>
  readonly focused?: boolean
  readonly onFocusedChange?: (focused: boolean) => void
  readonly onClose?: () => void
}

/** The top of the project's pane: its views, and what is done with the pane. */
export function ProjectHeader(props: ProjectHeaderProps) {
  const {
    value,
    onChange,
    contents,
    added,
    onAdd,
    waiting = 0,
    lead,
    actions,
    focused = false,
    onFocusedChange,
    onClose,
  } = props
  /** Its tab gets the focus: the menu that added it may be gone. */
  const [newest, setNewest] = useState<AddableView>()
  const views = visibleProjectViews(value, contents, added)
  const choose = (chosen: string) => {
    const row = views.find(({ view }) => view === chosen)
    if (row) onChange(row.view)
  }
  const addable = onAdd ? addableProjectViews(contents, added) : []
  const add = (view: AddableView) => {
    setNewest(view)
    onAdd?.(view)
  }
  const focusLabel = focused ? 'Show chat' : 'Focus project'
  return (
    <MwShellHeader placement="flow" data-slot="pane-header" data-project-header="">
      <PanelHeader>
        <div data-project-lead="" ref={lead} {...stylex.props(styles.slot)} />
        <Tabs value={value} onValueChange={choose} data-project-tabs="" {...stylex.props(styles.tabs)}>
          <MwTabsList aria-label="Project view" followHover>
            {views.map(({ view, label, icon }) => (
              <MwTabsTab
                key={view}
                value={view}
                autoFocus={view === newest}
                onClick={() => view === value && onChange(view)}
              >
                <MwIcon name={icon} size="small" />
                {label}
                {view === 'overview' && waiting > 0 && <UnreadDot size="small" label={`${waiting} waiting on you`} />}
              </MwTabsTab>
            ))}
          </MwTabsList>
        </Tabs>
        {addable.length > 0 && <AddViewMenu views={addable} onAdd={add} />}
        <MwPanelHeaderActions>
          <div ref={actions} {...stylex.props(styles.slot)} />
          <MwPanelHeaderExtras>
            {onFocusedChange && (
              <IconButton
                icon={focused ? 'sidebar' : 'inspect'}
                aria-label={focusLabel}
                title={focusLabel}
                onClick={() => onFocusedChange(!focused)}
              />
            )}
            {onClose && <IconButton icon="close" aria-label="Close panel" title="Close" onClick={onClose} />}
          </MwPanelHeaderExtras>
        </MwPanelHeaderActions>
      </PanelHeader>
    </MwShellHeader>
  )
}

type AddViewMenuProps = {
  readonly views: ReturnType<typeof addableProjectViews>
  readonly onAdd: (view: AddableView) => void
}

const AddViewMenu = ({ views, onAdd }: AddViewMenuProps) => (
  <MenuRoot>
    <MenuTrigger
      render={<IconButton icon="plus" aria-label={projectViewWords.addView} title={projectViewWords.addView} />}
    />
    <MwMenuContent align="start">
      {views.map(({ view, label, icon }) => (
        <MwMenuItem key={view} onSelect={() => onAdd(view)}>
          <MwIcon name={icon} />
          {label}
        </MwMenuItem>
      ))}
    </MwMenuContent>
  </MenuRoot>
)

const styles = stylex.create({
  // What is put into them stands in the header's own row.
  slot: { display: 'contents' },
  tabs: { flexShrink: 1, minWidth: 0 },
})
