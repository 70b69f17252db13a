import * as stylex from '@stylexjs/stylex'
import { Button } from '#design/button/button.tsx'
import { Checkbox, MwCheckboxIndicator } from '#design/choices/checkbox.tsx'
import { LabelledField, MwFieldDescription, MwFieldset, MwFieldsetLegend } from '#design/fields/field.tsx'
import { Textarea } from '#design/fields/textarea.tsx'
import { Spinner } from '#design/indicators/spinner.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Label } from '#design/type/label.tsx'
import { Note } from '#design/type/text.tsx'
import { MAX_INSTRUCTIONS, MOST_RESOURCES, type ViewRequestDraft } from './view-request-drafts.ts'

type RequestFormProps = {
  readonly draft: ViewRequestDraft
  readonly resources: readonly { readonly id: string; readonly name: string }[]
  readonly onChange: (changes: Partial<ViewRequestDraft>) => void
  readonly onGenerate: () => Promise<void>
}

/** What a new view should be about. */
export function ViewRequestForm({ draft, resources, onChange, onGenerate }: RequestFormProps) {
  const { nodeIds, instructions, busy, error, generated } = draft
  const toggle = (id: string, isChosen: boolean) =>
    onChange({ nodeIds: isChosen ? [...nodeIds, id] : nodeIds.filter(other => other !== id) })
  return (
    <MwStack gap={4}>
      <Note>Build a view from the selected resources and their available data and controls.</Note>
      <MwFieldset>
        <MwFieldsetLegend>Resources for this view</MwFieldsetLegend>
        <div {...stylex.props(styles.resources)}>
          {resources.map(({ id, name }) => {
            const isChosen = nodeIds.includes(id)
            return (
              <Label key={id} {...stylex.props(styles.resource)}>
                <Checkbox
                  checked={isChosen}
                  disabled={busy || (!isChosen && nodeIds.length >= MOST_RESOURCES)}
                  onCheckedChange={checked => toggle(id, checked === true)}
                >
                  <MwCheckboxIndicator />
                </Checkbox>
                {name}
              </Label>
            )
          })}
        </div>
      </MwFieldset>
      <LabelledField label="What do you want to see?" disabled={busy}>
        <Textarea
          rows={3}
          maxLength={MAX_INSTRUCTIONS}
          placeholder="For example, show posts and their attached files together."
          value={instructions}
          onValueChange={next => onChange({ instructions: next })}
        />
        <MwFieldDescription>
          Choose up to four resources. Leave the request blank for a useful starting view.
        </MwFieldDescription>
      </LabelledField>
      {generated && <Note>Your earlier preview is kept while you change the request.</Note>}
      <MwRow gap={2}>
        <Button disabled={busy || nodeIds.length === 0} onClick={() => void onGenerate()}>
          {busy && <Spinner size="small" />}
          {busy ? 'Generating view…' : error ? 'Try again' : 'Generate view'}
        </Button>
        {generated && (
          <Button variant="ghost" disabled={busy} onClick={() => onChange({ editing: false, error: undefined })}>
            Back to preview
          </Button>
        )}
      </MwRow>
    </MwStack>
  )
}

const styles = stylex.create({
  resources: { display: 'flex', flexWrap: 'wrap', gap: spaceTokens.size3 },
  resource: { alignItems: 'center', display: 'inline-flex', gap: spaceTokens.size2 },
})
