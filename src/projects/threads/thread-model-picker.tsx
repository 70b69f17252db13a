import { QuietButton } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwMenuContent, MwMenuItem, MwMenuSectionLabel, MwMenuSeparator } from '#design/menus/menu.tsx'
import { MenuGroup, MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { toastFailure } from '#src/backend/failure-message.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import {
  effortChoices,
  effortLevels,
  type StepModel,
  useThreadsStepModel,
} from '#src/models/settings/use-step-model.ts'

type ThreadModelPickerProps = {
  /** The thread's own place. */
  readonly placeId: string
  readonly canEdit: boolean
}

/** Chooses what one thread works on. */
export function ThreadModelPicker({ placeId, canEdit }: ThreadModelPickerProps) {
  const setting = useThreadsStepModel(placeId)
  const [isSaving, save] = useBusy((change: () => Promise<void>) => toastFailure(change(), 'Couldn’t save model.'))
  if (!setting || setting.models.length === 0) return null

  const { value, effort, source, models, onSave, onSaveEffort } = setting
  return (
    <MenuRoot>
      <MenuTrigger render={<QuietButton aria-label="Thread model and effort" disabled={!canEdit || isSaving} />}>
        {pickedName(setting)}
        <MwIcon name="chevronDown" size="small" />
      </MenuTrigger>
      <MwMenuContent align="end">
        <MenuGroup>
          <MwMenuSectionLabel>Model</MwMenuSectionLabel>
          <Choice chosen={source !== 'here'} label="Project default" onSelect={() => void save(() => onSave(null))} />
          {models.map(({ id, name }) => (
            <Choice
              key={id}
              chosen={source === 'here' && id === value}
              label={name}
              onSelect={() => void save(() => onSave(id))}
            />
          ))}
        </MenuGroup>
        <MwMenuSeparator />
        <MenuGroup>
          <MwMenuSectionLabel>Effort</MwMenuSectionLabel>
          {effortChoices.map(({ value: choice, label }) => (
            <Choice
              key={label}
              chosen={choice === effort}
              label={label}
              onSelect={() => void save(() => onSaveEffort(choice))}
            />
          ))}
        </MenuGroup>
      </MwMenuContent>
    </MenuRoot>
  )
}

type ChoiceProps = { readonly chosen: boolean; readonly label: string; readonly onSelect: () => void }

const Choice = ({ chosen, label, onSelect }: ChoiceProps) => (
  <MwMenuItem onSelect={onSelect}>
    {chosen && '✓ '}
    {label}
  </MwMenuItem>
)

function pickedName({ value, effort, models }: StepModel): string {
  const name = models.find(({ id }) => id === value)?.name ?? value?.slice(value.lastIndexOf('/') + 1)
  return [name || 'Model', ...(effort ? [effortLevels[effort]] : [])].join(' · ')
}
