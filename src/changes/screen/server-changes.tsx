import { type ReactNode, use, useEffect, useState } from 'react'
import { useLocation } from '@tanstack/react-router'
import { MwSplitViewMain, MwSplitViewPane, SplitView } from '#design/frame/split-view.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { LoadFailed, LoadFailedInline } from '#design/states/load-failed.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { changeRecords } from '#modules/change/records.ts'
import { useIsTimedOut } from '#src/conversation/composer/timeout.ts'
import { BotSilenceContext } from '#src/conversation/text/bot-silence-context.ts'
import { useNavigateTo } from '#src/navigation/navigation.ts'
import { changeSearch, stringifySearch } from '#src/navigation/route-search.ts'
import { directRequest } from '#src/records/commands/direct-request.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { changeChecks, incidentNote, triageLabel } from '../record/landed-record.ts'
import { actorsOf, useActorNames } from '../record/use-actor-names.ts'
import { useServerTrunk } from '../record/use-server-trunk.ts'
import { LoadingRows, PaneState } from '../trail/pane-state.tsx'
import { refusalText } from '../trail/refusal-text.ts'
import { useListPane } from '../trail/use-list-pane.ts'
import { useWatchBot } from '../watch-bots/use-watch-bot.ts'
import { ChangeList } from './change-list.tsx'
import { classifyChanges, selectedChange } from './classify-changes.ts'
import { LandedChangeView } from './landed-change-view.tsx'

type ServerChangesProps = {
  readonly serverId: string
  readonly canAddBots?: boolean
  readonly leading?: ReactNode
  readonly trailing?: ReactNode
  /** Called before the screen leads somewhere else. */
  readonly onBeforeNavigate: () => void
}

/** By then the list that was kept from the last visit has been read again. */
const SETTLED_MS = 1500

/** What landed on main, with the selected change beside it. */
export function ServerChanges({
  serverId,
  canAddBots = true,
  leading,
  trailing,
  onBeforeNavigate,
}: ServerChangesProps) {
  const trunk = useServerTrunk(serverId)
  const reviewer = useWatchBot('reviewer', serverId, trunk.projectIds)
  const nameOf = useActorNames(actorsOf(trunk.changes), reviewer.nameOf)
  const revert = useRevert()
  const isChatOnly = use(BotSilenceContext) !== undefined
  const isMuted = useIsTimedOut()
  const navigateTo = useNavigateTo()
  const search = useLocation({ select: location => location.search })

  const { change: wanted, fromHealth } = changeSearch.parse(search)
  const list = useListPane(wanted)
  const classes = classifyChanges(trunk.changes)
  /** Stays until another one is chosen, whatever comes above it or goes to another group. */
  const [shown, setShown] = useState<string>()
  const selected = selectedChange(classes, wanted ?? shown)
  const selectedId = selected?.change.id
  useEffect(() => {
    const timer = setTimeout(() => setShown(selectedId), SETTLED_MS)
    return () => clearTimeout(timer)
  }, [selectedId])
  const title = { leading, title: 'Changes', trailing }
  const leaveFor = (path: string) => {
    onBeforeNavigate()
    navigateTo(path)
  }

  if (!selected) {
    return (
      <PaneState {...title}>
        {trunk.failed ? (
          <LoadFailed what="the landed changes" onRetry={trunk.retry} />
        ) : trunk.loading ? (
          <LoadingRows label="Loading changes" />
        ) : (
          <EmptyState
            icon="commit"
            title="No landed changes yet"
            description="When project threads land commits on main, their guided chapters, focused diffs and verification receipts appear here."
          />
        )}
      </PaneState>
    )
  }

  const { change, record, projectId, projectName } = selected
  const select = (id: string) => {
    list.onChosen()
    if (id === wanted) return
    const next = { ...search, change: id, fromHealth: fromHealth || undefined }
    onBeforeNavigate()
    navigateTo(`/channels/${serverId}/changes${stringifySearch(next)}`)
  }
  const helper = reviewer.botFor(change.incident?.botId)
  const chat = async () => {
    const chatId = helper && (await reviewer.openChat(helper))
    if (chatId) leaveFor(`/channels/dms/${chatId}`)
  }
  return (
    <SplitView surface="pane">
      {list.isOpen && (
        <MwSplitViewPane ref={list.ref}>
          <ChangeList leading={leading} classes={classes} selectedId={record.id} onSelect={select}>
            {trunk.failed && <LoadFailedInline what="some of the changes" onRetry={trunk.retry} />}
          </ChangeList>
        </MwSplitViewPane>
      )}
      <MwSplitViewMain hiddenOnNarrow={list.isOpen}>
        <LandedChangeView
          key={record.id}
          record={record}
          projectName={projectName}
          authorName={nameOf}
          validations={changeChecks(change)}
          triageNote={triageLabel(change)}
          incident={incidentNote(change, nameOf)}
          worthKnowing={change.guide?.worthKnowing}
          watchBotName={helper?.name}
          onOpenSidechat={helper && (() => void chat())}
          onAddWatchBot={canAddBots && reviewer.canAdd ? () => void reviewer.add() : undefined}
          addingWatchBot={reviewer.adding}
          onOpenThread={() => projectId && leaveFor(`/channels/${serverId}/${projectId}`)}
          onRevert={
            isChatOnly || isMuted
              ? undefined
              : () => {
                  setShown(record.id)
                  return revert(record.id)
                }
          }
          onBack={fromHealth ? () => leaveFor(`/channels/${serverId}/health`) : undefined}
          backLabel="Main health"
          onToggleList={list.toggle}
          listOpen={list.isOpen}
          leading={!list.isOpen && leading}
          trailing={trailing}
        />
      </MwSplitViewMain>
    </SplitView>
  )
}

function useRevert() {
  const { commands } = useRecords(changeRecords)
  return async (id: string) => {
    const input = { id, reason: 'Reverted from Changes trail' }
    const settled = await commands.revert(input, directRequest('change.revert', id)).result
    if (settled.ok) defaultToaster.success('Reverted commit on main.')
    else defaultToaster.error(refusalText(settled.error, 'Couldn’t revert this commit cleanly on main.'))
  }
}
