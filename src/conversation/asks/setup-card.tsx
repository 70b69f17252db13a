import * as stylex from '@stylexjs/stylex'
import { type ReactNode, useId, useState } from 'react'
import { Button, QuietButton } from '#design/button/button.tsx'
import { Card, MwCardBody, MwCardDescription, MwCardFooter, MwCardHeader, MwCardTitle } from '#design/card/card.tsx'
import { MwSwitchThumb, Switch } from '#design/choices/switch.tsx'
import {
  MwSettingRowControl,
  MwSettingRowDescription,
  MwSettingRowLabel,
  SettingRow,
} from '#design/fields/setting-row.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { dimensionTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, Text } from '#design/type/text.tsx'
import type { Ask, Option } from '#modules/ask/data.ts'
import { isFailure } from '#src/backend/failure-message.ts'
import { useAskCommands } from './use-ask-commands.ts'

const groups = [
  { name: 'repositories', heading: 'Repositories', done: 'Added' },
  { name: 'scheduledTasks', heading: 'Scheduled tasks', done: 'Scheduled' },
  { name: 'threads', heading: 'Threads', done: 'Started' },
] as const

const TITLE = 'Setup recommendations'
/** Once it is answered there is nothing to switch. */
const SWITCH_HINT = / Switch off anything you don’t want\.$/

type SetupCardProps = {
  readonly ask: Ask
  readonly personName: (personId: string) => string
  /** The viewer can’t answer it. */
  readonly readOnly?: boolean
}

/** Recommends what a project could begin with. Everything that stays on is done. */
export function SetupCard({ ask, personName, readOnly = false }: SetupCardProps) {
  const { id, title = TITLE, request, state, answer } = ask
  const { answer: send, withdraw } = useAskCommands(id)
  // The form shows only options in a group, and the person agrees to no others.
  const options = ask.options.filter(({ group }) => group !== undefined)
  const [off, setOff] = useState(
    () => new Set(options.flatMap(({ recommended, value }) => (recommended ? [] : [value]))),
  )
  const [isBusy, setBusy] = useState(false)
  const [hasFailed, setFailed] = useState(false)
  const chosen = options.flatMap(({ value }) => (off.has(value) ? [] : [value]))

  if (state === 'withdrawn') {
    return (
      <Card flat variant="soft" padding="small" className={card}>
        Setup skipped. Ask me any time to suggest it again.
      </Card>
    )
  }
  const run = async (action: () => Promise<void>) => {
    setBusy(true)
    setFailed(false)
    try {
      await action()
    } catch (error) {
      setFailed(isFailure(error))
    } finally {
      setBusy(false)
    }
  }
  const toggle = (value: string, on: boolean) =>
    setOff(before => new Set(on ? [...before].filter(known => known !== value) : [...before, value]))
  return (
    <Card flat variant="soft" role="group" aria-label={TITLE} className={card}>
      <MwCardHeader>
        <MwCardTitle>{title}</MwCardTitle>
        <MwCardDescription>{answer ? request.replace(SWITCH_HINT, '') : request}</MwCardDescription>
      </MwCardHeader>
      <MwCardBody>
        <MwStack gap={4}>
          {groups.map(({ name, heading, done }) => (
            <Group key={name} heading={heading} options={options.filter(({ group }) => group === name)}>
              {({ value }) =>
                answer ? (
                  <MwSettingRowControl plain short>
                    {answer.values.includes(value) ? done : 'Skipped'}
                  </MwSettingRowControl>
                ) : (
                  <MwSettingRowControl>
                    <Switch
                      checked={!off.has(value)}
                      disabled={isBusy || readOnly}
                      onCheckedChange={on => toggle(value, on)}
                    >
                      <MwSwitchThumb />
                    </Switch>
                  </MwSettingRowControl>
                )
              }
            </Group>
          ))}
        </MwStack>
      </MwCardBody>
      <MwCardFooter>
        {answer ? (
          <Meta>Updated by {personName(answer.by)}</Meta>
        ) : readOnly ? null : (
          <>
            <Button
              size="small"
              disabled={isBusy || chosen.length === 0}
              data-agent-confirm="Answers this question as you"
              onClick={() => run(() => send({ values: chosen }))}
            >
              Update setup
            </Button>
            <QuietButton
              disabled={isBusy}
              data-agent-confirm="Discards this question"
              onClick={() => run(() => withdraw('setup skipped'))}
            >
              Not now
            </QuietButton>
            {hasFailed && <Text role="alert">That didn’t go through. Try again.</Text>}
          </>
        )}
      </MwCardFooter>
    </Card>
  )
}

type GroupProps = {
  readonly heading: string
  readonly options: readonly Option[]
  /** What stands at the end of an option's row. */
  readonly children: (option: Option) => ReactNode
}

function Group({ heading, options, children }: GroupProps) {
  const id = useId()
  if (options.length === 0) return null
  return (
    <MwStack as="section" gap={3} aria-labelledby={id}>
      <Meta as="h3" id={id}>
        {heading}
      </Meta>
      {options.map(option => (
        <SettingRow key={option.value}>
          <MwSettingRowLabel>{option.label}</MwSettingRowLabel>
          {option.detail && <MwSettingRowDescription>{option.detail}</MwSettingRowDescription>}
          {children(option)}
        </SettingRow>
      ))}
    </MwStack>
  )
}

const styles = stylex.create({ card: { maxWidth: dimensionTokens.widthReadingContent } })
const { className: card } = stylex.props(styles.card)
