import { useParams } from '@tanstack/react-router'
import { memberRecords } from '#modules/member/records.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { JoinScreenFrame } from './join-card.tsx'
import { PublicServerCard } from './public-server-card.tsx'
import { readPublicServer } from './public-server.ts'
import { useAnswer } from './use-answer.ts'
import { useJoin } from './use-join.ts'

/** Joins a public server from the link to its page. */
export function JoinPublic() {
  const { serverId } = useParams({ from: '/join/$serverId' })
  const { client } = useModulesConnection()
  const { commands } = useRecords(memberRecords)
  const server = useAnswer(serverId, () => readPublicServer(client, serverId))
  const { isJoining, join, leave, blocker } = useJoin(server?.name)
  const joinServer = () =>
    void join(acceptRules =>
      settleCommand(commands.join({ serverId, ...(acceptRules && { acceptRules }) }, { direct: true })),
    )
  return (
    <JoinScreenFrame>
      <PublicServerCard server={server} joining={isJoining} onJoin={joinServer} onDismiss={leave} />
      {blocker}
    </JoinScreenFrame>
  )
}
