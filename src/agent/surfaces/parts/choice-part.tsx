import * as stylex from '@stylexjs/stylex'
import { isRecord } from '#core/json-schema.ts'
import { Button } from '#design/button/button.tsx'
import { Card } from '#design/card/card.tsx'
import { Facts, MwFactsLabel, MwFactsRow, MwFactsValue } from '#design/facts/facts.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { SmallBadge } from '#design/indicators/badge.tsx'
import { MwGrid, MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Note, Text } from '#design/type/text.tsx'
import { textOf } from '../bindings.ts'

type Props = {
  readonly label: string | undefined
  readonly options: readonly unknown[]
  /** The id of an option; nothing while the choice is open. */
  readonly picked: string | undefined
  readonly onPick: (option: unknown, button: Element) => void
}

export const ChoicePart = ({ label, options, picked, onPick }: Props) => (
  <MwGrid tile="medium" role="group" aria-label={label}>
    {options.filter(isRecord).map(option => (
      <Option key={textOf(option.id)} option={option} picked={picked} onPick={onPick} />
    ))}
  </MwGrid>
)

type OptionProps = Pick<Props, 'picked' | 'onPick'> & { readonly option: Readonly<Record<string, unknown>> }

function Option({ option, picked, onPick }: OptionProps) {
  const { id, title, description, facts, recommended } = option
  const isOpen = picked === undefined
  const isPicked = picked === textOf(id)
  return (
    <Card
      flat
      padding="small"
      variant={isOpen || isPicked ? 'default' : 'placeholder'}
      data-picked={isOpen ? undefined : isPicked}
      className={isOpen || isPicked ? undefined : passed}
    >
      <MwRow>
        <Text variant="title">{textOf(title)}</Text>
        {isOpen && recommended === true && <SmallBadge>Recommended</SmallBadge>}
      </MwRow>
      {Array.isArray(facts) && facts.length > 0 && (
        <Facts>
          {facts.filter(isRecord).map((fact, index) => (
            <MwFactsRow key={index}>
              <MwFactsLabel>{textOf(fact.label)}</MwFactsLabel>
              <MwFactsValue>{textOf(fact.value)}</MwFactsValue>
            </MwFactsRow>
          ))}
        </Facts>
      )}
      {description !== undefined && <Note>{textOf(description)}</Note>}
      {isOpen && (
        <MwStack align="start" className={foot}>
          <Button
            size="small"
            variant={recommended === true ? 'secondary' : 'ghost'}
            aria-label={`Pick ${textOf(title)}`}
            onClick={({ currentTarget }) => {
              onPick(id, currentTarget)
            }}
          >
            Pick
          </Button>
        </MwStack>
      )}
      {isPicked && (
        <MwRow className={foot}>
          <MwIcon name="check" size="small" />
          Picked
        </MwRow>
      )}
    </Card>
  )
}

const styles = stylex.create({
  // Those of all options stand in one line.
  foot: { marginBlockStart: 'auto' },
  passed: { color: 'var(--mw-semantic-color-text-muted)' },
})
const { className: foot } = stylex.props(styles.foot)
const { className: passed } = stylex.props(styles.passed)
