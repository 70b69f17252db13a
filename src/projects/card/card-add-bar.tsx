import { Button } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow } from '#design/layout/stacks.tsx'

/** What is being added to a card. */
export type AddPanel = 'subIssue' | 'blocker' | 'parent' | 'attachment'

type CardAddBarProps = {
  readonly panel: AddPanel | undefined
  readonly canAddBlocker: boolean
  readonly canAddParent: boolean
  readonly canAttach: boolean
  readonly onPanel: (panel: AddPanel | undefined) => void
}

/** Opens one panel at a time. */
export function CardAddBar({ panel, canAddBlocker, canAddParent, canAttach, onPanel }: CardAddBarProps) {
  const buttons = [
    { opens: 'subIssue', label: 'Sub-issue', shown: true },
    { opens: 'blocker', label: 'Blocker', shown: canAddBlocker },
    { opens: 'parent', label: 'Parent', shown: canAddParent },
    { opens: 'attachment', label: 'Attach', shown: canAttach },
  ] as const
  return (
    <MwRow gap={1}>
      {buttons.map(
        ({ opens, label, shown }) =>
          shown && (
            <Button
              key={opens}
              variant={panel === opens ? 'secondary' : 'ghost'}
              size="small"
              aria-pressed={panel === opens}
              onClick={() => onPanel(panel === opens ? undefined : opens)}
            >
              <MwIcon name="plus" size="small" />
              {label}
            </Button>
          ),
      )}
    </MwRow>
  )
}
