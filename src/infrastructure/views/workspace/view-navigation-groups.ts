import type { IconName } from '#design/icons/icon.tsx'
import type { ViewChoice } from './current-view.ts'
import type { ResourceChoice } from './views-workspace-props.ts'

export const DATA = '@data:'

type NavigationItem = {
  readonly id: string
  readonly title: string
  readonly secondary?: string
  /** Tells it from others with its title. */
  readonly context?: string
  readonly tooltip: string
  readonly icon: IconName
}

export type NavigationGroup = {
  readonly id: string
  readonly title: string
  readonly items: readonly NavigationItem[]
}

/** Where one can go besides the graph: to the data of resources, and to saved views that belong to none of these. */
export function viewNavigationGroups(
  views: readonly ViewChoice[],
  resources: readonly ResourceChoice[],
): readonly NavigationGroup[] {
  const nameOf = (nodeId: string | undefined) => {
    const resource = resources.find(({ id }) => id === nodeId)
    return resource && (resource.name || resource.group)
  }
  const groups: readonly NavigationGroup[] = [
    {
      id: '@resources',
      title: 'Resources',
      items: resources.map(({ id, name, title, secondary, icon, group }) => ({
        id: DATA + id,
        title,
        secondary,
        context: name || group,
        tooltip: name || title,
        icon,
      })),
    },
    {
      id: '@views',
      title: 'Saved views',
      items: views
        .filter(({ workspace, nodeId }) => !workspace || nameOf(nodeId) === undefined)
        .map(({ id, title, nodeId }) => ({ id, title, context: nameOf(nodeId), tooltip: title, icon: 'grid' })),
    },
  ]
  return groups.filter(({ items }) => items.length > 0)
}

/** How each item is called so that no two sound alike. */
export function distinctNames(groups: readonly NavigationGroup[]): ReadonlyMap<string, string> {
  const items = groups.flatMap(group => group.items)
  return new Map(
    items.map(({ id, title, secondary, context }) => {
      const isAlone = items.every(other => other.id === id || other.title !== title)
      return [id, isAlone ? title : `${title} · ${secondary || context || id}`]
    }),
  )
}
