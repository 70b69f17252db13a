import { type ComponentType, use } from 'react'
import { QuietButton } from '#design/button/button.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { Meta } from '#design/type/text.tsx'
import { uploadAddress } from '#src/backend/uploads/upload-address.ts'
import { useMemberLook } from '#src/people/looks/member-look.ts'
import { StepList } from '../bot-steps/step-list.tsx'
import type { Step } from '../bot-steps/step.ts'
import { toolLabel } from '../bot-steps/tool-labels.ts'
import { withNameParam } from '../composer/with-name-param.ts'
import { MessageAttachments } from '../message-parts/message-attachments.tsx'
import type { SessionRow, SessionStep } from '../session/session-row.ts'
import { MessageMarkdown } from '../text/message-markdown.tsx'
import { SessionAuthorContext, SessionLookContext, SessionRowActionsContext } from './session-contexts.ts'
import { SessionRowFrame } from './session-row-frame.tsx'
import { FILES_ONLY_TEXT } from './session-texts.ts'

/** A row without its kind. React keeps `key` to itself. */
type PropsOf<Kind extends SessionRow['kind']> = Omit<Extract<SessionRow, { kind: Kind }>, 'kind' | 'key'> & {
  readonly rowKey: string
}

/** How the rows of a session are drawn. */
export type SessionRowRenderers = {
  readonly Reply: ComponentType<PropsOf<'reply'>>
  readonly Person: ComponentType<PropsOf<'person'>>
  readonly PersonName: ComponentType<{ readonly id: string }>
}

function Reply({ rowKey, at, text, writing, steps }: PropsOf<'reply'>) {
  const author = use(SessionAuthorContext)
  const isCompact = use(SessionLookContext) !== undefined
  if (!author) return null
  const looks = steps.map(stepLook)
  // Until there is something to read, the line with the name tells what goes on.
  const isOnlyWorking = isCompact && !text
  return (
    <SessionRowFrame
      rowKey={rowKey}
      author={author}
      at={at}
      text={text}
      writing={writing}
      status={isOnlyWorking && looks.at(-1)?.label}
    >
      {looks.length > 0 && !isOnlyWorking && <StepList steps={looks} />}
      {text && <MessageMarkdown text={text} caret={writing} />}
    </SessionRowFrame>
  )
}

function stepLook({ key, tool, ok, retried, said }: SessionStep): Step {
  if (said !== undefined) return { key, status: 'done', label: 'Wrote a note', output: said }
  const words = toolLabel(tool)
  if (!ok) return { key, status: 'error', label: `${words?.doing ?? tool} · failed` }
  return { key, status: 'done', label: words?.did ?? tool, output: retried ? 'Passed on a second try.' : undefined }
}

function Person({ rowKey, at, id, by, text, sending, failed, files }: PropsOf<'person'>) {
  const { onTryAgain, onDrop } = use(SessionRowActionsContext)
  const author = useMemberLook()(by, 'Someone')
  const words = files.length > 0 && text === FILES_ONLY_TEXT ? '' : text
  return (
    <SessionRowFrame rowKey={rowKey} author={author} by={by} at={at} text={words} sending={sending}>
      {words && <MessageMarkdown text={words} />}
      <MessageAttachments
        files={files.map(({ key, ...file }) => ({ ...file, url: withNameParam(uploadAddress(key), file.name) }))}
      />
      {failed && (
        <MwRow gap={2}>
          <Meta>This message didn’t go through.</Meta>
          {onTryAgain && <QuietButton onClick={() => onTryAgain({ id, text, files })}>Try again</QuietButton>}
          {onDrop && (
            <QuietButton data-agent-confirm="Deletes this message" onClick={() => onDrop({ id, text, files })}>
              Delete
            </QuietButton>
          )}
        </MwRow>
      )}
    </SessionRowFrame>
  )
}

const PersonName = ({ id }: { readonly id: string }) => useMemberLook()(id, 'Someone').name

export const sessionRows: SessionRowRenderers = { Reply, Person, PersonName }
