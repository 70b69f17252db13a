import * as stylex from '@stylexjs/stylex'
import { useState } from 'react'
import { QuietButton } from '#design/button/button.tsx'
import { Checkbox, MwCheckboxIndicator } from '#design/choices/checkbox.tsx'
import { LabelledField } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { hairlines } from '#design/styles/hairlines.ts'
import { cornerTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Label } from '#design/type/label.tsx'
import { Caption, Text } from '#design/type/text.tsx'
import { type CloudflareAccountControls, MOST_CHOSEN } from './use-cloudflare-account.ts'

type ChoiceProps = { readonly account: CloudflareAccountControls }

/** Which of the account's resources belong to the project. */
export function ProjectResourceChoice({ account }: ChoiceProps) {
  const { resources, chosen, busy, choose, clearChosen } = account
  const [search, setSearch] = useState('')
  const words = search.toLowerCase()
  const found = resources.filter(({ name, kind }) => `${name} ${kind}`.toLowerCase().includes(words))
  const isChosen = new Set(chosen)
  return (
    <>
      <LabelledField label="Find a project resource">
        <Input value={search} onValueChange={setSearch} />
      </LabelledField>
      <MwRow gap={1}>
        <Text variant="metadata">{chosen.length} selected · </Text>
        <QuietButton disabled={busy} onClick={clearChosen}>
          Clear selection
        </QuietButton>
      </MwRow>
      <div
        role="group"
        aria-label="Cloudflare resources for this project"
        {...stylex.props(hairlines.around, styles.list)}
      >
        {found.map(({ id, name, kind }) => (
          <Label key={id} {...stylex.props(styles.row)}>
            <Checkbox
              checked={isChosen.has(id)}
              disabled={busy || (!isChosen.has(id) && chosen.length >= MOST_CHOSEN)}
              onCheckedChange={checked => choose(id, checked === true)}
            >
              <MwCheckboxIndicator />
            </Checkbox>
            <span {...stylex.props(styles.words)}>
              {name}
              <Caption>{kind}</Caption>
            </span>
          </Label>
        ))}
      </div>
    </>
  )
}

const styles = stylex.create({
  list: {
    alignContent: 'start',
    borderRadius: cornerTokens.cornerMedium,
    display: 'grid',
    gap: spaceTokens.size3,
    maxHeight: '18rem',
    minHeight: '12rem',
    overflowY: 'auto',
    padding: spaceTokens.size3,
  },
  row: { alignItems: 'start', display: 'flex', gap: spaceTokens.size2 },
  words: { display: 'grid', minWidth: 0, overflowWrap: 'anywhere' },
})
