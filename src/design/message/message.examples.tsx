import type { ReactNode } from 'react'
import { Avatar, MwAvatarFallback } from '../avatar/avatar.tsx'
import { identityInitials, identityTint } from '../avatar/identity.ts'
import { Badge } from '../indicators/badge.tsx'
import { Time } from '../type/time.tsx'
import { MwMessageAccentText } from './accent-text.tsx'
import {
  Message,
  MwMessageAside,
  MwMessageAuthor,
  MwMessageBody,
  MwMessageContent,
  MwMessageGroup,
  MwMessageHeader,
  MwMessageLabel,
  MwMessageList,
  MwMessageTime,
} from './message.tsx'
import { MwMessageDayDivider, MwMessageNotice, MwMessageNoticeStrong, MwMessageNoticeText } from './notice.tsx'
import { MwMessageAddReactionButton, MwMessageReaction, MwMessageReactions } from './reactions.tsx'
import { MwMessageThread, MwMessageThreadLatest, MwMessageThreadSummary } from './thread-link.tsx'
import { MwIcon } from '../icons/icon.tsx'

type PictureProps = { readonly name: string; readonly size?: 'default' | 'extraSmall' }

const Picture = ({ name, size = 'default' }: PictureProps) => (
  <Avatar size={size} tone={identityTint(name)}>
    <MwAvatarFallback>{size === 'default' ? identityInitials(name) : name[0]}</MwAvatarFallback>
  </Avatar>
)

type RowProps = Omit<Parameters<typeof Message>[0], 'children'> & {
  readonly author: string
  readonly isBot?: boolean
  readonly children: ReactNode
}

const Row = ({ author, isBot = false, children, ...rest }: RowProps) => (
  <Message {...rest}>
    <MwMessageAside>
      <Picture name={author} />
    </MwMessageAside>
    <MwMessageBody>
      <MwMessageHeader>
        <MwMessageAuthor>{author}</MwMessageAuthor>
        {isBot && <Badge size="small">Bot</Badge>}
        <MwMessageTime>09:41</MwMessageTime>
      </MwMessageHeader>
      {children}
    </MwMessageBody>
  </Message>
)

const More = ({ children, ...rest }: Parameters<typeof Message>[0]) => (
  <Message {...rest} continuation>
    <MwMessageTime full="Monday, 3 May, 09:42">09:42</MwMessageTime>
    <MwMessageBody>{children}</MwMessageBody>
  </Message>
)

const conversation = (
  <MwMessageList style={{ gap: 12 }}>
    <MwMessageDayDivider>Today</MwMessageDayDivider>
    <Row author="Mara Lindqvist">
      <span>
        The new build is on staging. <MwMessageAccentText onClick={() => {}}>@Tomás</MwMessageAccentText> can you look
        at the upload before noon? I left two questions in{' '}
        <MwMessageAccentText onClick={() => {}}>#release</MwMessageAccentText>.
      </span>
      <MwMessageReactions>
        <MwMessageReaction emoji="👍" count={3} defaultPressed />
        <MwMessageReaction emoji="🚀" count={12} />
        <MwMessageAddReactionButton />
      </MwMessageReactions>
    </Row>
    <More data-preview="hover">It takes about five minutes.</More>
    <More>Thanks!</More>
    <Row author="Release helper" isBot>
      <span>Uploads work. Two of 214 checks failed, both for the same reason.</span>
      <MwMessageThread>
        <MwMessageThreadSummary unread meta="4 replies">
          Failing checks
        </MwMessageThreadSummary>
        <MwMessageThreadLatest
          media={<Picture name="Tomás Okafor" size="extraSmall" />}
          author="Tomás"
          time={<Time>10:02</Time>}
        >
          The certificate had expired, I renewed it and started them again
        </MwMessageThreadLatest>
      </MwMessageThread>
    </Row>
    <MwMessageNotice size="small">
      <MwMessageNoticeText icon={<MwIcon name="pin" size="small" />}>
        <MwMessageNoticeStrong>Tomás</MwMessageNoticeStrong> pinned a message
      </MwMessageNoticeText>
    </MwMessageNotice>
    <Row author="Tomás Okafor">
      <span>
        <MwMessageAccentText self>@you</MwMessageAccentText> asked{' '}
        <MwMessageAccentText missing onClick={() => {}}>
          @deleted
        </MwMessageAccentText>{' '}
        about this, too.
      </span>
    </Row>
  </MwMessageList>
)

export const examples = {
  'a channel': conversation,
  'a narrow channel': <div style={{ width: 320 }}>{conversation}</div>,
  highlighted: (
    <MwMessageList>
      <Row author="Mara Lindqvist" highlighted>
        Found by the search
      </Row>
      <Row author="Mara Lindqvist" data-preview="focus">
        Focused by the keyboard
      </Row>
    </MwMessageList>
  ),
  'a thread with a bot': (
    <MwMessageList variant="labeled">
      <MwMessageGroup>
        <Message variant="own">
          <MwMessageBody>
            <MwMessageContent>Please make the sidebar remember its width.</MwMessageContent>
          </MwMessageBody>
        </Message>
        <Message variant="own" continuation>
          <MwMessageBody>
            <MwMessageContent>
              For each server on its own, and only on this computer. People share accounts.
            </MwMessageContent>
          </MwMessageBody>
        </Message>
      </MwMessageGroup>
      <MwMessageGroup>
        <Message variant="labeled">
          <MwMessageBody>
            <MwMessageLabel>
              <Picture name="Release helper" size="extraSmall" />
              <MwMessageAuthor>Release helper</MwMessageAuthor>
              <Badge size="small">Bot</Badge>
              <MwMessageTime>09:44</MwMessageTime>
            </MwMessageLabel>
            <span>Done. The width is kept with the other settings of the window.</span>
          </MwMessageBody>
        </Message>
        <Message variant="labeled" highlighted>
          <MwMessageBody>
            <MwMessageContent>Shall I open a pull request?</MwMessageContent>
          </MwMessageBody>
        </Message>
      </MwMessageGroup>
    </MwMessageList>
  ),
  'links to threads': (
    <MwMessageList style={{ gap: 8 }}>
      {(['quiet', 'outline'] as const).map(variant => (
        <MwMessageThread key={variant} variant={variant}>
          <MwMessageThreadSummary meta="12 replies">A thread with a title that is far too long</MwMessageThreadSummary>
        </MwMessageThread>
      ))}
      <MwMessageThread variant="outline" disabled>
        <MwMessageThreadSummary>A thread that is gone</MwMessageThreadSummary>
      </MwMessageThread>
    </MwMessageList>
  ),
  'a notice of two lines': (
    <MwMessageNotice>
      <MwMessageNoticeText icon={<MwIcon name="shield" />}>
        <MwMessageNoticeStrong>Mara</MwMessageNoticeStrong> removed a message
      </MwMessageNoticeText>
      <MwMessageNoticeText>It held a password.</MwMessageNoticeText>
    </MwMessageNotice>
  ),
}
