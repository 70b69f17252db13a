import * as stylex from '@stylexjs/stylex'
import { useState } from 'react'
import { QuietButton } from '#design/button/button.tsx'
import { memberRecords } from '#modules/member/records.ts'
import { serverRecords } from '#modules/server/records.ts'
import { MwStack } from '#design/layout/stacks.tsx'
import { LoadFailed } from '#design/states/load-failed.tsx'
import { dimensionTokens } from '#design/tokens/tokens.stylex.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { useLastAnswer } from '#src/lib/use-last-answer.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { FindServersList } from './find-servers-list.tsx'
import { DIRECTORY_LIMIT, toPublicServer } from './public-server.ts'
import { useJoin } from './use-join.ts'

/** The directory of public servers. */
export function FindServers() {
  const { commands } = useRecords(memberRecords)
  const [search, setSearch] = useState('')
  const terms = search.trim()
  const directory = useNativeView(serverRecords, 'directory', {
    limit: DIRECTORY_LIMIT,
    ...(terms && { search: terms }),
  })
  const retry = () => void directory.refresh()
  const hasFailed = directory.status === 'error' && !directory.data
  // What was found before stays until there is something new: the list would blink at every letter.
  const found = useLastAnswer(directory.data)

  const { isJoining, join, leave, blocker } = useJoin()
  const [joined, setJoined] = useState<string>()
  const joinServer = (serverId: string) => {
    setJoined(serverId)
    void join(acceptRules =>
      settleCommand(commands.join({ serverId, ...(acceptRules && { acceptRules }) }, { direct: true })),
    )
  }
  return (
    <MwStack as="main" grow align="center" padding={6} {...stylex.props(styles.screen)}>
      <MwStack gap={4} {...stylex.props(styles.content)}>
        <MwStack align="start">
          <QuietButton onClick={leave}>Back</QuietButton>
        </MwStack>
        <FindServersList
          servers={hasFailed ? undefined : found?.items.map(toPublicServer)}
          isCut={!hasFailed && found?.next !== undefined}
          search={search}
          onSearch={setSearch}
          onJoin={joinServer}
          joining={isJoining ? joined : undefined}
        />
        {hasFailed && <LoadFailed what="the servers" onRetry={retry} />}
      </MwStack>
      {blocker}
    </MwStack>
  )
}

const styles = stylex.create({
  screen: { overflowY: 'auto' },
  content: { maxWidth: dimensionTokens.widthContentWide, width: '100%' },
})
