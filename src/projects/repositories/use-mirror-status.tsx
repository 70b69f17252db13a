import { type ReactNode, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { LinkButton } from '#design/button/link-button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { threadRecords } from '#modules/thread/records.ts'
import { actionFailureText } from '#src/backend/failure-message.ts'
import { pauseOf } from '#src/conversation/timeline/mirror-keys.ts'
import {
  type MirrorAction,
  type MirrorBranchRow,
  mirrorStatus,
  mirrorTexts,
} from '#src/conversation/timeline/mirror-status.ts'
import { useKeyed } from '#src/lib/kept-keys.ts'
import { useMinuteClock } from '#src/lib/time/clock.ts'
import { formatDateTime } from '#src/lib/time/format-time.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { shortTitle } from '#src/places/projects/thread-commands.ts'
import { directRequest } from '#src/records/commands/direct-request.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { bringInBrief, relativeTime } from '../repository-picker/repository-rules.ts'
import { githubPage } from './github-page.ts'
import { type LostCommits, MirrorOverwrite } from './mirror-overwrite.tsx'
import type { RepositoryMirror } from './use-repository-mirror.ts'

/** How a project's code and its repository get on, as the list of repositories shows it. */
export type MirrorView = {
  readonly state: 'copying' | 'matched' | 'paused'
  readonly line: ReactNode
  /** What can be done about the whole. */
  readonly ways?: ReactNode
  readonly rows: readonly MirrorViewRow[]
  /** Said before the two part. */
  readonly unlink: string
}

export type MirrorViewRow = Pick<MirrorBranchRow, 'id' | 'mark' | 'note'> & {
  readonly text: ReactNode
  readonly error?: string
  readonly actions?: ReactNode
}

type MirrorStatusOptions = {
  readonly mirror: RepositoryMirror
  /** The full name of the repository on GitHub. */
  readonly repository: string
  readonly projectId: string
  /** Who only reads can just look at GitHub. */
  readonly canEdit: boolean
  /** Who linked it. */
  readonly linkedBy?: string
  /** How people call a branch. */
  readonly branchName: (branch: string) => string
  readonly openThread: (threadId: string) => void
  /** Lets the person pick the repository again. */
  readonly relink: () => void
}

/** For actions that are about no single branch. */
const WHOLE = 'mirror'

/** Nothing to show for a project whose code isn't kept in step. The dialog asks before a branch is overwritten. */
export function useMirrorStatus(options: MirrorStatusOptions): {
  readonly view?: MirrorView
  readonly dialog: ReactNode
} {
  const { mirror, repository, linkedBy, branchName, openThread, relink, canEdit } = options
  const now = useMinuteClock()
  const [busy, setBusy] = useState<string>()
  const [errors, setErrors] = useState<Readonly<Record<string, string>>>({})
  const [isCopying, setCopying] = useState(false)
  const [overwriting, setOverwriting] = useState<LostCommits>()
  const bringIn = useBringIn(options)
  const { record } = mirror
  const { isListed } = useSteady({
    isListed: (id: string) => record?.branches.some(branch => branch.name === id && pauseOf(branch)),
  })
  if (!record) return { dialog: null }

  const copy = async () => {
    setCopying(true)
    await mirror.sync().finally(() => setCopying(false))
  }
  const perform = async ({ kind, branch = '', choice = 'remove' }: MirrorAction) => {
    switch (kind) {
      case 'tryAgain':
        return copy()
      case 'answer':
        return mirror.answer(branch, choice)
      case 'bringIn':
        return bringIn(branch)
      case 'overwrite':
        return setOverwriting({ branch, ...(await mirror.lost(branch)) })
      case 'linkAgain':
        return relink()
      case 'openOnGitHub':
        return void window.open(githubPage(repository), '_blank', 'noopener')
    }
  }
  const run = async (action: MirrorAction) => {
    if (action.kind === 'linkAgain' || action.kind === 'openOnGitHub') return perform(action)
    const id = action.branch ?? WHOLE
    setBusy(id)
    setErrors(({ [id]: _solved, ...others }) => others)
    try {
      await perform(action)
    } catch (error) {
      const message = actionFailureText(error)
      // The row of a question goes away once it is answered, also by somebody else.
      if (isListed(id)) setErrors(others => ({ ...others, [id]: message }))
      else defaultToaster.error(message)
    }
    setBusy(undefined)
  }
  const button = (action: MirrorAction, look: 'way' | 'row') => (
    <Button
      key={`${action.kind} ${action.choice}`}
      {...(look === 'way' ? { variant: 'link', size: 'inline' } : { variant: 'outline', size: 'small' })}
      aria-label={action.name}
      disabled={busy !== undefined}
      data-agent-confirm={
        action.kind === 'answer' ? 'Removes this branch on the other side too, or puts it back' : undefined
      }
      onClick={() => void run(action)}
    >
      {action.label}
      {action.kind === 'openOnGitHub' && <MwIcon name="arrowUpRight" size="small" />}
    </Button>
  )

  const status = mirrorStatus(record, { ago: time => relativeTime(time, now), branchName, linkedBy })
  const { state, line, rows, matchedAt } = status
  const isOffered = ({ kind }: MirrorAction) => canEdit || kind === 'openOnGitHub'
  const ways = status.ways.filter(isOffered)
  const paused = rows.find(({ mark }) => mark === 'paused')
  const view: MirrorView = {
    state: isCopying ? 'copying' : state,
    line: isCopying ? (
      `${mirrorTexts.inStep}. Copying…`
    ) : (
      <span title={matchedAt && formatDateTime(Date.parse(matchedAt))}>{line}</span>
    ),
    ...(ways.length > 0 && { ways: ways.map(way => button(way, 'way')) }),
    rows: rows.map(row => ({
      id: row.id,
      mark: row.mark,
      text: <BranchText row={row} openThread={openThread} />,
      error: errors[row.id],
      note: row.note,
      ...(row.actions.some(isOffered) && {
        actions: row.actions.filter(isOffered).map(action => button(action, 'row')),
      }),
    })),
    unlink: `${UNLINK}${paused ? ` ${branchName(paused.id)} isn’t in step, so the two differ there.` : ''}`,
  }
  const dialog = overwriting && (
    <MirrorOverwrite
      {...overwriting}
      onOverwrite={() => mirror.overwrite(overwriting.branch, overwriting.tip)}
      onClose={() => setOverwriting(undefined)}
    />
  )
  return { view, dialog }
}

const UNLINK =
  'Copying stops. This project keeps its code as it is now, and so does the repository on GitHub. Threads that are working keep going.'

/** What the backend takes for a thread. */
const MAX_TITLE = 200

/** Copies GitHub's branch beside the project's, and starts a thread that joins the two. */
function useBringIn({ mirror, repository, projectId, branchName }: MirrorStatusOptions) {
  const { commands } = useRecords(threadRecords)
  const keyed = useKeyed()
  return async (branch: string) => {
    const copy = await mirror.bringIn(branch)
    const title = shortTitle(`Bring GitHub’s changes into ${branchName(branch)}`, MAX_TITLE)
    const input = { projectId, title, brief: bringInBrief({ branch, copy, repository }) }
    // Another try finds the thread that was started, also when only the mirror didn't hear of it.
    const start = async (key: string) => {
      const { settled } = commands.start(input, directRequest('mirror.bringIn', projectId, key))
      const thread = await settled.catch((cause: unknown) => {
        throw new Error('Copied GitHub’s branch in, but couldn’t start the thread. Try again.', { cause })
      })
      await mirror.working(branch, thread.id)
    }
    await keyed('start', start, { sent: input })
  }
}

const IS_WORKING = ' is working on it.'

type BranchTextProps = { readonly row: MirrorBranchRow; readonly openThread: (threadId: string) => void }

function BranchText({ row: { lead, text, thread }, openThread }: BranchTextProps) {
  if (thread === undefined) {
    return (
      <>
        <b>{lead}</b> {text}
      </>
    )
  }
  return (
    <>
      <b>{lead}</b> {text.replace(IS_WORKING, '')}{' '}
      <LinkButton onClick={() => openThread(thread)}>The thread</LinkButton>
      {IS_WORKING}
    </>
  )
}
