import * as stylex from '@stylexjs/stylex'
import { useId } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { SmallBadge } from '#design/indicators/badge.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { Item, MwItemContent, MwItemDescription, MwItemMedia, MwItemTitle } from '#design/items/item.tsx'
import { KeyboardKey } from '#design/type/keyboard-key.tsx'
import { visuallyHidden } from '#design/type/text-styles.ts'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import type { AskCardProps, AskChoice } from './ask-card.tsx'
import { ANSWER_KEYS, type AskAnswer } from './use-ask-answer.ts'

type AskChoicesProps = Pick<AskCardProps, 'options' | 'asker' | 'multiple' | 'layout'> & {
  readonly answer: AskAnswer
  /** The note that says why nothing can be picked. */
  readonly blockedId?: string
  /** The question, which is heard with the first choice. */
  readonly questionId?: string
}

export const AskChoices = ({ options, questionId, ...choice }: AskChoicesProps) => (
  <MwItemGroup variant="bordered" aria-label="Choices">
    {options.map((option, index) => (
      <Choice
        key={option.value}
        option={option}
        digit={ANSWER_KEYS[index]}
        questionId={index === 0 ? questionId : undefined}
        {...choice}
      />
    ))}
  </MwItemGroup>
)

type ChoiceProps = Omit<AskChoicesProps, 'options'> & {
  readonly option: AskChoice
  readonly digit: string | undefined
}

function Choice({ option, digit, asker, multiple = false, layout, answer, blockedId, questionId }: ChoiceProps) {
  const { label, recommended, disabled = false, consequence, confirm = `Answers with ${label}.` } = option
  const consequenceId = useId()
  const isPicked = answer.isPicked(option)
  const descriptions = [questionId, consequence && consequenceId, blockedId].filter(Boolean).join(' ')
  const button = (
    <ButtonRoot
      disabled={disabled || answer.isBlocked}
      // Unlike a disabled button it keeps the focus, which it needs when the answer fails.
      aria-disabled={(answer.isPending && !isPicked) || undefined}
      aria-pressed={isPicked || (multiple ? false : undefined)}
      aria-describedby={descriptions || undefined}
      data-agent-confirm={confirm}
      onClick={() => answer.pick(option)}
    />
  )
  return (
    <Item interactive size="small" render={button}>
      <MwItemMedia aria-hidden="true">
        {multiple ? <Box isPicked={isPicked} /> : digit && <KeyboardKey>{digit}</KeyboardKey>}
      </MwItemMedia>
      <MwItemContent>
        <MwItemTitle wrap>
          <span aria-hidden="true">{label}</span>
          <span {...stylex.props(visuallyHidden)}>{`${label}: ${asker}`}</span>
          {recommended && (
            <SmallBadge aria-hidden="true" variant={layout === 'list' ? 'secondary' : 'outline'}>
              Recommended
            </SmallBadge>
          )}
        </MwItemTitle>
        {consequence && (
          <MwItemDescription id={consequenceId} aria-hidden="true" wrap>
            {consequence}
          </MwItemDescription>
        )}
      </MwItemContent>
      {isPicked && !multiple && <MwIcon name="check" />}
    </Item>
  )
}

/** Shows that several can be picked, also before one is. */
const Box = ({ isPicked }: { readonly isPicked: boolean }) => <MwIcon name={isPicked ? 'checkCircle' : 'circle'} />
