import type { DesignGraph } from './design-graph.ts'
import { checkResourceConfig } from './resource-config.ts'
import { settingIssue } from './resource-setting.ts'
import { resourceTypeInfo } from './resource-types.ts'

/** What a resource still lacks before its design can be saved. */
export type DesignIssue = { readonly id: string; readonly message: string } & (
  | { readonly field: 'name' | 'setting' }
  | { readonly field: 'config'; readonly key: string }
)

export const designIssues = ({ nodes }: Pick<DesignGraph, 'nodes'>): readonly DesignIssue[] =>
  nodes.flatMap(({ id, type, name, setting, config }): readonly DesignIssue[] => {
    const { label } = resourceTypeInfo(type)
    const trimmed = name.trim()
    const wrongSetting = settingIssue(type, setting.trim())
    return [
      ...(trimmed ? [] : [{ id, field: 'name', message: `${label} needs a resource name.` } as const]),
      ...(wrongSetting ? [{ id, field: 'setting', message: `${trimmed || label}: ${wrongSetting}` } as const] : []),
      ...checkResourceConfig(type, config).map(issue => ({ id, field: 'config', ...issue }) as const),
    ]
  })
