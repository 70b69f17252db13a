import { LinkButton } from '#design/button/link-button.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Text } from '#design/type/text.tsx'
import { ProfileListSection } from './profile-list-section.tsx'

type MemoryNote = { readonly id: string; readonly text: string }

export type BotMemoryProps = {
  /** Nothing while they are read. */
  readonly notes: readonly MemoryNote[] | undefined
  /** Without an id, everything. */
  readonly onForget: ((id?: string) => Promise<void>) | undefined
}

/** What a bot has noted for itself. */
export const BotMemoryNotes = ({ notes, onForget }: BotMemoryProps) => (
  <ProfileListSection
    label={`What it remembers${notes?.length ? ` (${notes.length})` : ''}`}
    items={notes}
    empty="Nothing yet. It saves notes as it learns."
    after={onForget && <LinkButton onClick={() => onForget()}>Forget everything</LinkButton>}
  >
    {known => (
      <MwStack as="ul" gap={2} padding={0}>
        {known.map(({ id, text }) => (
          <MwRow as="li" key={id} gap={2} justify="between" align="baseline" wrap={false}>
            <Text>{text}</Text>
            {onForget && <LinkButton onClick={() => onForget(id)}>Forget</LinkButton>}
          </MwRow>
        ))}
      </MwStack>
    )}
  </ProfileListSection>
)
