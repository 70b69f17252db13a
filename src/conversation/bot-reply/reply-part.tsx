import { Suspense, useContext } from 'react'
import { Button, QuietButton } from '#design/button/button.tsx'
import { lateScreen } from '#design/states/late-screen.tsx'
import { Shield } from '#design/states/shield.tsx'
import { MutedText } from '#design/type/text.tsx'
import { webOrAppLink } from '#src/lib/outside-link.ts'
import { ReplyAsk } from '../asks/reply-ask.tsx'
import { PlanCard } from '../bot-steps/plan-card.tsx'
import { AppNavigateContext } from '../text/app-navigate-context.ts'
import { MessageText } from '../text/message-text.tsx'
import { ServerPageContext } from '../text/server-page-context.ts'
import { useNarrowScreen } from '../text/use-narrow-screen.ts'
import { AppPreviewCard } from './app-preview-card.tsx'
import { ApprovalCard } from './approval-card.tsx'
import type { BotReplyBodyProps } from './bot-reply-body.tsx'
import type { ReplyPartOf } from '#modules/message/bot-reply.ts'
import { NewBotCard } from './new-bot-card.tsx'
import type { ShownPart } from './reply-blocks.ts'
import { isWorking } from './reply-text.ts'
import { uiActionText } from './ui-action-text.ts'

/** Few replies have controls, and those bring many parts. */
const AgentSurface = lateScreen(async () => (await import('#src/agent/surfaces/agent-surface.tsx')).AgentSurface)

type PartProps<Part> = BotReplyBodyProps & {
  readonly part: Part
  /** It is the end of the reply. */
  readonly isLast: boolean
}

/** One part of a reply other than a step. */
export function ReplyPartView(props: PartProps<ShownPart>) {
  const { part, reply, bot, waiting, onDecide, isLast } = props
  switch (part.type) {
    case 'text':
      return <MessageText text={part.text} caret={isLast && isWorking(reply)} />
    case 'plan':
      return <PlanCard steps={part.steps} working={isWorking(reply)} />
    case 'approval': {
      const { key, ...request } = part
      return (
        <ApprovalCard {...request} bot={bot} waiting={waiting} onDecide={onDecide && (yes => onDecide(key, yes))} />
      )
    }
    case 'profile':
      return <NewBot {...props} part={part} />
    case 'open':
      return <OpenButton part={part} />
    case 'preview':
      return <AppPreview part={part} />
    case 'ui':
      return <Surface {...props} part={part} />
    case 'ask':
      return <ReplyAsk part={part} reply={reply} bot={bot} />
  }
}

function NewBot({ part, reply, onSay, onChange }: PartProps<ReplyPartOf<'profile'>>) {
  const navigate = useContext(AppNavigateContext)
  const { name, face, job, tone, place, status, link } = part
  // A bot that changes its mind sends another profile, and only that one can be taken.
  const isCurrent = !isWorking(reply) && reply.parts.findLast(({ type }) => type === 'profile') === part
  const answer = (text: string) =>
    ({ size: 'small', disabled: !onSay || !isCurrent, onClick: () => onSay?.(text) }) as const
  return (
    <NewBotCard name={name} face={face || name} job={job} tone={tone} place={place}>
      {status === 'draft' ? (
        <>
          <Button {...answer('Yes, make it')}>Make it</Button>
          <Button {...answer('Let me try it')} variant="secondary">
            Try it
          </Button>
          <QuietButton disabled={!onChange} onClick={onChange}>
            Change something
          </QuietButton>
        </>
      ) : (
        <>
          <MutedText>Made</MutedText>
          {link && navigate && (
            <Button size="small" variant="secondary" onClick={() => navigate(link)}>
              {place?.startsWith('#') ? `Go to ${place}` : 'Go to its channel'}
            </Button>
          )}
        </>
      )}
    </NewBotCard>
  )
}

const SERVER_PAGE = 'app:'

function OpenButton({ part: { link, label } }: { readonly part: ReplyPartOf<'open'> }) {
  const openPage = useContext(ServerPageContext)
  const isPage = link.startsWith(SERVER_PAGE)
  const address = webOrAppLink(link)
  if (!isPage && !address) return <MutedText>{label}</MutedText>
  const open = () =>
    isPage ? openPage?.(link.slice(SERVER_PAGE.length)) : void window.open(address, '_blank', 'noopener,noreferrer')
  return (
    <Button size="small" variant="secondary" onClick={open} style={{ alignSelf: 'start' }}>
      Open {label}
    </Button>
  )
}

function AppPreview({ part: { title, url, gone } }: { readonly part: ReplyPartOf<'preview'> }) {
  const isNarrow = useNarrowScreen()
  return <AppPreviewCard title={title} url={url} state={gone ? 'gone' : 'live'} iframe={!isNarrow} />
}

function Surface({ part: { messages }, reply, bot, onSay }: PartProps<ReplyPartOf<'ui'>>) {
  const canSay = onSay !== undefined && !isWorking(reply)
  return (
    <Shield fallback={<MutedText>This answer can't be shown.</MutedText>} revision={messages}>
      <Suspense>
        <AgentSurface
          messages={messages}
          isShared
          onAction={canSay ? action => onSay(`@${bot} ${uiActionText(action, messages)}`) : undefined}
        />
      </Suspense>
    </Shield>
  )
}
