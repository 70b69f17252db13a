import { MwPanelHeaderTitle } from '#design/frame/panel-header.tsx'
import { MwMenuContent, MwMenuItem } from '#design/menus/menu.tsx'
import { MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { projectSettingsWords } from '../rows/project-words.ts'

type ProjectTitleProps = {
  readonly name: string
  /** For those who may change the project. */
  readonly onSettings?: () => void
}

export const ProjectTitle = ({ name, onSettings }: ProjectTitleProps) =>
  onSettings ? (
    <MenuRoot>
      <MwPanelHeaderTitle menu render={<MenuTrigger />} aria-label={projectSettingsWords.actions(name)}>
        {name}
      </MwPanelHeaderTitle>
      <MwMenuContent align="start">
        <MwMenuItem onSelect={onSettings}>{projectSettingsWords.title}</MwMenuItem>
      </MwMenuContent>
    </MenuRoot>
  ) : (
    <MwPanelHeaderTitle>{name}</MwPanelHeaderTitle>
  )
