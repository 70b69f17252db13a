import { type ReactNode, use, useMemo } from 'react'
import { AuthorCardContext } from '#src/conversation/message-row/row-contexts.ts'
import type { RowMessage } from '#src/conversation/message-row/row-message.ts'
import { mentionPatternContext } from '#src/conversation/text/mention-pattern-context.ts'
import { ProfileCardProvider } from '#src/conversation/text/profile-card.tsx'
import { ReferenceContext } from '#src/conversation/text/reference-context.ts'
import { ProjectPlaceContext } from '#src/conversation/timeline/project-place.ts'
import { mentionPattern } from '#src/lib/mentions.ts'
import type { Mentionable } from './view-composer.ts'

export type Profile = (message: RowMessage) => ReactNode

type ViewContextsProps = {
  readonly channelId: string | undefined
  readonly name: string
  readonly mentionables: readonly Mentionable[]
  readonly profile?: Profile
  readonly children: ReactNode
}

const isBotOf = (id: string) => (member: Mentionable) => member.bot === true && member.seed === id

/** Tells everything in a conversation where it stands, and who can be named there. */
export function ViewContexts({ channelId, name, mentionables, profile, children }: ViewContextsProps) {
  const outerPlace = use(ProjectPlaceContext)
  const place = useMemo(() => {
    if (channelId === undefined) return undefined
    const { openRepository, readOnly, mirrorStops } = (outerPlace?.id === channelId && outerPlace) || {}
    const botName = (botId: string) => mentionables.find(isBotOf(botId))?.name
    return { id: channelId, name, botName, openRepository, readOnly, mirrorStops }
  }, [outerPlace, channelId, name, mentionables])

  const pattern = useMemo(() => mentionPattern(['here', ...mentionables.map(member => member.name)]), [mentionables])

  const outerReferences = use(ReferenceContext)
  const references = useMemo(
    (): typeof outerReferences => ({
      ...outerReferences,
      resolve(reference) {
        const { kind, id } = reference
        const isMember = kind === 'bot' ? isBotOf(id) : (member: Mentionable) => kind === 'person' && member.id === id
        const member = mentionables.find(isMember)
        return member ? { label: member.name, member } : outerReferences.resolve?.(reference)
      },
    }),
    [outerReferences, mentionables],
  )

  const cardOf = (wanted: string) => {
    const member = mentionables.find(known => known.name.toLowerCase() === wanted.toLowerCase())
    const authorId = member?.bot ? member.seed : member?.id
    return member && authorId ? profile?.({ id: '', author: member, authorId, at: 0, text: '' }) : undefined
  }
  return (
    <ProjectPlaceContext value={place}>
      <mentionPatternContext.Provider value={pattern}>
        <ReferenceContext value={references}>
          <AuthorCardContext value={profile}>
            <ProfileCardProvider card={cardOf}>{children}</ProfileCardProvider>
          </AuthorCardContext>
        </ReferenceContext>
      </mentionPatternContext.Provider>
    </ProjectPlaceContext>
  )
}
