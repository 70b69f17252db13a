import * as stylex from '@stylexjs/stylex'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, Text } from '#design/type/text.tsx'
import type { OperationPreview } from '../runtime/operation-preview.ts'
import { DataBlock } from './data-block.tsx'
import { LocalTime } from './local-time.tsx'

const evidenceTexts = {
  configured: 'configured connection',
  inferred: 'unverified connection',
  draft: 'planned connection',
} as const

/** What a prepared change will send. It claims nothing of what the change does. */
export function ProposedChangeReview({ preview }: { readonly preview: OperationPreview | undefined }) {
  if (!preview) return null
  const { operation, target, warning, reviewedRequest, submitted, expiresAt, related, moreRelated } = preview
  return (
    <section aria-label="Proposed infrastructure change" {...stylex.props(styles.section)}>
      <Text as="p" variant="fieldLabel">{`${operation.title} · ${target.name}`}</Text>
      {warning && <Text as="p">{warning}</Text>}
      {reviewedRequest && (
        <section aria-label="Exact reviewed request" {...stylex.props(styles.section)}>
          <code>{`${reviewedRequest.method} ${reviewedRequest.target}`}</code>
          <Text as="p">{reviewedRequest.warning}</Text>
          <Meta as="p">
            Effect unknown. This request runs once. Provider output is withheld; the result is a receipt only.
          </Meta>
        </section>
      )}
      <DataBlock aria-label="Submitted changes" data={submitted} />
      <Meta as="p">
        Review expires at <LocalTime at={expiresAt} withDate={false} />. These are submitted values, not a provider dry
        run. Current values are shown only when a form reading is available.
      </Meta>
      {related.length > 0 && (
        <div>
          <Text as="p" variant="fieldLabel">
            Known connections in the saved graph
          </Text>
          <ul {...stylex.props(styles.list)}>
            {related.map(({ id, name, relationship, evidence }) => (
              <li key={id}>{`${name} · ${relationship} · ${evidenceTexts[evidence]}`}</li>
            ))}
          </ul>
          {moreRelated && <Meta as="p">More connections are available in the graph.</Meta>}
        </div>
      )}
      <Meta as="p">
        Affected resources and other effects are unknown. Graph connections do not establish impact. Rollback is not
        established. Check the resource after the change.
      </Meta>
    </section>
  )
}

const styles = stylex.create({
  section: { display: 'grid', gap: spaceTokens.size3, minWidth: 0 },
  list: { margin: 0, paddingInlineStart: spaceTokens.size4 },
})
