import * as stylex from '@stylexjs/stylex'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Caption, Meta, MutedText, Text } from '#design/type/text.tsx'
import type { DesignNode } from '../design/design-graph.ts'
import { resourceConfigFields } from '../design/resource-config.ts'
import { typeSetting } from '../design/resource-setting.ts'
import { pageLines } from './page-lines.ts'

/** What was said of a resource so far. */
export function DetailsSummary({ node }: { readonly node: DesignNode }) {
  const { type, setting, config = {} } = node
  const filled = resourceConfigFields(type).filter(({ key }) => config[key]?.trim())
  const control = setting.trim() ? typeSetting(type) : undefined
  if (filled.length === 0 && !control) {
    return (
      <div>
        <Text as="h3" variant="label">
          No details yet
        </Text>
        <Meta as="p">Describe what this resource should do in project chat. Its details will appear here.</Meta>
      </div>
    )
  }
  const shown = control?.options ? (control.options.find(({ value }) => value === setting)?.label ?? 'Custom') : setting
  return (
    <dl className={`infra-detail-summary ${list}`}>
      {filled.map(({ key, label }) => (
        <div key={key}>
          <Caption as="dt">{label}</Caption>
          <Text as="dd" className={value}>
            {key === 'pages' ? <PageSummary value={config[key] ?? ''} /> : config[key]}
          </Text>
        </div>
      ))}
      {control && (
        <div>
          <Caption as="dt">{control.label}</Caption>
          <Text as="dd" className={value}>
            {shown}
          </Text>
        </div>
      )}
    </dl>
  )
}

const PageSummary = ({ value: text }: { readonly value: string }) => (
  <ul aria-label="Pages" {...stylex.props(styles.pages)}>
    {pageLines(text).map(({ key, title, path }) => (
      <li key={key} {...stylex.props(styles.page)}>
        {title}
        {path && (
          <MutedText as="code" variant="code">
            {path}
          </MutedText>
        )}
      </li>
    ))}
  </ul>
)

const styles = stylex.create({
  list: { display: 'grid', gap: spaceTokens.size3, margin: 0 },
  value: { margin: 0, whiteSpace: 'pre-line' },
  pages: { display: 'grid', gap: spaceTokens.size2, listStyle: 'none', margin: 0, padding: 0 },
  page: { display: 'grid' },
})

const { className: list } = stylex.props(styles.list)
const { className: value } = stylex.props(styles.value)
