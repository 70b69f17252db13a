import { useState } from 'react'
import { SmallButton } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { Item, ItemIcon, ItemText, MwItemActions } from '#design/items/item.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { Meta, Text } from '#design/type/text.tsx'
import type { ProjectTemplate } from '#modules/project/data.ts'
import { projectRecords } from '#modules/project/records.ts'
import { failureMessage } from '#src/backend/failure-message.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { templateSetupText } from './template-summary.ts'

type TemplateChoiceProps = {
  readonly templates: readonly ProjectTemplate[]
  readonly chosen: ProjectTemplate | undefined
  readonly disabled: boolean
  readonly onChoose: (templateId: string) => void
  /** Told of each try with an empty text, and why it failed. */
  readonly onProblem: (problem: string) => void
}

/** The templates that were saved in a server. */
export function TemplateChoice({ templates, chosen, disabled, onChoose, onProblem }: TemplateChoiceProps) {
  const { commands } = useRecords(projectRecords)
  const [deletingId, setDeletingId] = useState<string>()
  const remove = async ({ scopeId, id }: ProjectTemplate) => {
    setDeletingId(id)
    onProblem('')
    const answer = await commands.deleteTemplate({ scopeId, id }, { direct: true }).result
    if (!answer.ok) onProblem(failureMessage(answer.error, 'Couldn’t delete the template.'))
    setDeletingId(undefined)
  }
  return (
    <MwStack gap={2}>
      <MwStack gap={1}>
        <Text variant="fieldLabel">Template</Text>
        <Meta>Copies instructions, schedules, models and non-secret environment setup.</Meta>
      </MwStack>
      <MwItemGroup variant="bordered" aria-label="Server templates">
        {templates.map(template => {
          const { id, name, description } = template
          const isChosen = id === chosen?.id
          return (
            <Item key={id}>
              <ItemIcon name={isChosen ? 'checkCircle' : 'grid'} />
              <ItemText title={name} wrap>
                {[description, templateSetupText(template)].filter(Boolean).join(' · ')}
              </ItemText>
              <MwItemActions>
                <SmallButton aria-pressed={isChosen} disabled={disabled} onClick={() => onChoose(id)}>
                  {isChosen ? 'Selected' : 'Use'}
                </SmallButton>
                <IconButton
                  icon="close"
                  iconSize="small"
                  aria-label={`Delete template ${name}`}
                  disabled={disabled || deletingId === id}
                  onClick={() => void remove(template)}
                />
              </MwItemActions>
            </Item>
          )
        })}
      </MwItemGroup>
    </MwStack>
  )
}
