import { Button } from '#design/button/button.tsx'
import { MwRow } from '#design/layout/stacks.tsx'

type FilterButtonsProps<Id extends string> = {
  readonly filters: readonly { readonly id: Id; readonly label: string }[]
  readonly chosen: Id
  readonly onChoose: (id: Id) => void
}

/** One of them is always chosen. */
export const FilterButtons = <Id extends string>({ filters, chosen, onChoose }: FilterButtonsProps<Id>) => (
  <MwRow gap={1}>
    {filters.map(({ id, label }) => (
      <Button
        key={id}
        size="small"
        variant={id === chosen ? 'secondary' : 'ghost'}
        aria-pressed={id === chosen}
        onClick={() => onChoose(id)}
      >
        {label}
      </Button>
    ))}
  </MwRow>
)
