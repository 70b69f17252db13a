import { Fragment, memo } from 'react'
import {
  MwMessageTyping,
  MwMessageTypingAvatar,
  MwMessageTypingAvatars,
  MwMessageTypingName,
} from '#design/message/typing.tsx'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import { MemberAvatar } from '#src/people/avatars/member-avatar.tsx'

const MAX_AVATARS = 4

type LineProps = { readonly typers: readonly AvatarMember[] }

/** Says who writes. It stays on the page without anybody, so that the first one is announced. */
export const TypingLine = memo(({ typers }: LineProps) => (
  <MwMessageTyping>
    {typers.length > 0 && (
      <>
        <MwMessageTypingAvatars>
          {typers.slice(0, MAX_AVATARS).map(member => (
            <MwMessageTypingAvatar key={member.name} still={member.bot}>
              <MemberAvatar
                member={{ ...member, online: false, ...(member.bot && { mood: 'thinking' }) }}
                live={member.bot}
                size="extraSmall"
              />
            </MwMessageTypingAvatar>
          ))}
        </MwMessageTypingAvatars>
        {typingSentence(typers.map(({ name }) => name)).map((part, index) => (
          <Fragment key={index}>
            {typeof part === 'string' ? part : <MwMessageTypingName>{part.name}</MwMessageTypingName>}
          </Fragment>
        ))}
      </>
    )}
  </MwMessageTyping>
))

type SentencePart = string | { readonly name: string }

/** Names stand apart from the words around them. */
export function typingSentence(names: readonly string[]): readonly SentencePart[] {
  const [first = '', second = '', third = ''] = names
  const one = { name: first }
  const two = { name: second }
  switch (names.length) {
    case 0:
      return []
    case 1:
      return [one, ' is typing']
    case 2:
      return [one, ' and ', two, ' are typing']
    case 3:
      return [one, ', ', two, ' and ', { name: third }, ' are typing']
    default:
      return [one, ', ', two, ` and ${names.length - 2} others are typing`]
  }
}
