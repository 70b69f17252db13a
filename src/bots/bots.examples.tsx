import { useState } from 'react'
import { MwDialogContent } from '#design/overlays/dialog.tsx'
import { DialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import { BotComputerView } from './computer/bot-computer-view.tsx'
import { BotProfileCard, type BotProfileCardProps } from './profile/bot-profile-card.tsx'
import { ShareBotDialog } from './share/share-bot-dialog.tsx'
import { BotDraftCard } from './setup/bot-draft-card.tsx'

const wait = () => new Promise<void>(resolve => setTimeout(resolve, 800))
const draft = { Name: 'Quip', Job: 'Posts a trivia question every evening', Tone: 'Warm and brief', Face: 'spark' }

const whole: BotProfileCardProps = {
  id: 'quip',
  name: 'Quip',
  prompt: draft.Job,
  personality: draft.Tone,
  by: 'Mara',
  mode: 'fast',
  previews: [{ url: 'https://quip.example.com', title: 'Scoreboard' }],
  routines: [
    { id: 'r1', text: 'Ask a question', paused: false, time: '19:00', timeZone: 'UTC' },
    { id: 'r2', text: 'Count the points', paused: true, time: '21:00', timeZone: 'UTC', last: 'Ran' },
  ],
  onRoutinePause: wait,
  onRoutineDelete: wait,
  memory: [{ id: 'm1', text: 'Jonas likes questions about the sea' }],
  onForget: wait,
  files: [{ path: '/workspace/questions.md', size: 1536 }],
  onShowFiles: wait,
  onDownload: wait,
  onDownloadAll: wait,
  onFace: wait,
  onMessage: wait,
  onEdit: wait,
  onShare: wait,
  onRemix: () => wait().then(() => true),
  onOpenComputer: () => {},
  onDismiss: wait,
  following: false,
  onFollow: () => {},
}

function Draft() {
  const [turn, setTurn] = useState(0)
  return (
    <DialogRoot open>
      <MwDialogContent showCloseButton={false}>
        <BotDraftCard
          key={turn}
          target={draft}
          place="#general"
          onComplete={() => {}}
          onCancel={() => setTurn(turn + 1)}
        />
      </MwDialogContent>
    </DialogRoot>
  )
}

export const examples = {
  'profile cards': (
    <>
      <BotProfileCard {...whole} />
      <BotProfileCard
        id="scout"
        name="Scout"
        prompt="Answers questions"
        by="Tom"
        previews={[]}
        routines={[]}
        onRoutinePause={wait}
        onRoutineDelete={wait}
        following={false}
        onMessage={wait}
      />
    </>
  ),
}

export const coveringExamples = {
  'a bot that was just made': Draft,
  'a shared bot': (
    <ShareBotDialog
      name="Quip"
      link="https://example.com/b/k3x9"
      onCopy={wait}
      onInvite={async emails => ({ sent: emails.length, skipped: 0 })}
      onClose={() => {}}
    />
  ),
  'a computer': (
    <BotComputerView
      name="Quip"
      working
      steps={[
        { id: '1', tool: 'exec', arg: 'npm test', status: 'error', output: '1 failed' },
        { id: '2', tool: 'read', arg: 'questions.md', status: 'done' },
        { id: '3', tool: 'exec', arg: 'npm test', status: 'running' },
      ]}
      previews={[]}
      files={[]}
      onLoadFiles={() => {}}
      onRead={async () => ({ text: '', isCut: false })}
      onDownload={() => {}}
      onClose={() => {}}
    />
  ),
}
