import * as stylex from '@stylexjs/stylex'
import { useContext } from 'react'
import { LinkButton } from '#design/button/link-button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { Spinner } from '#design/indicators/spinner.tsx'
import { LineSlot } from '#design/layout/line-slot.tsx'
import { colorTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'
import { toPlainText } from '#src/lib/markdown/plain-text.ts'
import type { ThreadStart } from './reply-blocks.ts'
import { ThreadOpenerContext } from './thread-opener-context.ts'

/** The threads that a reply has started. */
export const StartedThreadsList = ({ threads }: { readonly threads: readonly ThreadStart[] }) => (
  <div role="group" aria-label="Threads started" {...stylex.props(typography.body, styles.list)}>
    {threads.map((thread, index) => (
      <StartedThreadLine key={index} {...thread} />
    ))}
  </div>
)

function StartedThreadLine({ about, status }: ThreadStart) {
  const openerOf = useContext(ThreadOpenerContext)
  const open = status === 'done' ? openerOf?.(about) : undefined
  const title = tidyTitle(about)
  return (
    <div {...stylex.props(styles.line)}>
      <LineSlot>{MARKS[status]}</LineSlot>
      {open ? (
        <LinkButton aria-label={`Open thread ${title} from the chat`} onClick={open}>
          {title}
        </LinkButton>
      ) : (
        <span>{title}</span>
      )}
      {status in WORDS && <span {...stylex.props(typography.metadata, styles.word)}>{WORDS[status]}</span>}
    </div>
  )
}

/** What a bot wrote to start a thread, as its title. */
const tidyTitle = (about: string) => toPlainText(about).replace(/[\s.:;,]+$/, '') || about

const MARKS: Readonly<Record<ThreadStart['status'], React.ReactNode>> = {
  running: <Spinner size="small" aria-label="Starting" />,
  done: <MwIcon name="check" size="small" role="img" aria-hidden={undefined} aria-label="Started" />,
  error: <MwIcon name="warning" size="small" />,
  stopped: <MwIcon name="stop" size="small" />,
}
const WORDS: Readonly<Partial<Record<ThreadStart['status'], string>>> = { error: 'Couldn’t start', stopped: 'Stopped' }

const styles = stylex.create({
  list: { display: 'flex', flexDirection: 'column', gap: spaceTokens.size1 },
  line: { alignItems: 'start', display: 'flex', gap: spaceTokens.size2 },
  word: { color: colorTokens.textMuted },
})
