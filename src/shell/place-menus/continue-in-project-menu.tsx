import * as stylex from '@stylexjs/stylex'
import { MwIcon } from '#design/icons/icon.tsx'
import { Spinner } from '#design/indicators/spinner.tsx'
import {
  MwMenuItem,
  MwMenuSectionLabel,
  MwMenuSeparator,
  MwMenuSubmenuContent,
  MwMenuSubmenuTrigger,
} from '#design/menus/menu.tsx'
import { dimensionTokens } from '#design/tokens/tokens.stylex.ts'
import { MenuGroup, MenuSubmenuRoot } from '#kit/menus/menu/menu-parts.tsx'

/** A project in which a conversation can go on. */
export type ContinueProject = {
  /** Its channel's. */
  readonly id: string
  readonly name: string
  /** The server's name. */
  readonly server: string
}

type ContinueInProjectMenuProps = {
  /** Nothing while they are read; null when that failed. */
  readonly projects: readonly ContinueProject[] | null | undefined
  /** The name of the server that the conversation is in. */
  readonly here?: string
  readonly onNew?: () => void
  readonly onPick: (project: ContinueProject) => void
  readonly onRetry?: () => void
}

/** An item of a conversation's menu, with all projects in which it can go on. */
export function ContinueInProjectMenu({ projects, here, onNew, onPick, onRetry }: ContinueInProjectMenuProps) {
  const groups = byServer(projects ?? [], here)
  const isOnlyHere = groups.size === 1 && here !== undefined && groups.has(here)
  return (
    <MenuSubmenuRoot>
      <MwMenuSubmenuTrigger>
        <MwIcon name="kanban" />
        Continue in project
      </MwMenuSubmenuTrigger>
      <MwMenuSubmenuContent loading={!projects} {...stylex.props(styles.content)}>
        <MwMenuItem disabled={!onNew} onSelect={onNew}>
          <MwIcon name="plus" />
          Continue as new project
        </MwMenuItem>
        {projects === undefined && (
          <>
            <MwMenuSeparator />
            <MwMenuItem disabled>
              <Spinner />
              Loading projects…
            </MwMenuItem>
          </>
        )}
        {projects === null && (
          <>
            <MwMenuSeparator />
            <MwMenuItem disabled>Couldn’t load your projects</MwMenuItem>
            {onRetry && (
              <MwMenuItem closeOnSelect={false} onSelect={onRetry}>
                Try again
              </MwMenuItem>
            )}
          </>
        )}
        {Array.from(groups, ([server, own]) => (
          <MenuGroup key={server}>
            <MwMenuSeparator />
            {!isOnlyHere && <MwMenuSectionLabel>{server}</MwMenuSectionLabel>}
            {own.map(project => (
              <MwMenuItem key={project.id} title={project.name} onSelect={() => onPick(project)}>
                <MwIcon name="kanban" />
                <span {...stylex.props(styles.name)}>{project.name}</span>
              </MwMenuItem>
            ))}
          </MenuGroup>
        ))}
      </MwMenuSubmenuContent>
    </MenuSubmenuRoot>
  )
}

/** The server of the conversation comes first. */
const byServer = (projects: readonly ContinueProject[], here: string | undefined) =>
  Map.groupBy(
    projects.toSorted((a, b) => Number(b.server === here) - Number(a.server === here)),
    ({ server }) => server,
  )

const styles = stylex.create({
  content: {
    maxHeight: `min(${dimensionTokens.heightCommandListMaximum}, var(--available-height))`,
    width: dimensionTokens.widthPopover,
  },
  name: { minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
})
