import * as stylex from '@stylexjs/stylex'
import { type ClipboardEvent, type KeyboardEvent, use, useEffect, useImperativeHandle, useMemo, useState } from 'react'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { hasModifier } from '#kit/core/input/page.ts'
import { createTokenInputController } from '#kit/text-entry/token-input/token-input-parts.tsx'
import { useTimeoutNote } from '#src/conversation/composer/timeout.ts'
import { ComposerDock } from '#src/conversation/composer/composer-dock.tsx'
import {
  ComposerBar,
  ComposerCount,
  ComposerForm,
  ComposerSending,
  ComposerSendButton,
} from '#src/conversation/composer/composer-frame.tsx'
import { ComposerNotice, ComposerOlderNotice, ComposerReplyBar } from '#src/conversation/composer/composer-notices.tsx'
import { pastedFiles } from '#src/conversation/composer/pasted-files.ts'
import { useUploads } from '#src/conversation/composer/use-uploads.ts'
import { useCustomEmoji } from '#src/conversation/emoji/custom-emoji-context.ts'
import { emojiData } from '#src/conversation/emoji/emoji-data.ts'
import { pushRecentEmoji } from '#src/conversation/emoji/recent-emoji.ts'
import type { ChosenGif } from '#src/conversation/gifs/chosen-gif.ts'
import type { GifItem, GifProviderId } from '#src/conversation/gifs/gif-provider.ts'
import { gifSearch } from '#src/conversation/gifs/gif-search.ts'
import { BotSilenceContext } from '#src/conversation/text/bot-silence-context.ts'
import { ReferenceContext } from '#src/conversation/text/reference-context.ts'
import { writesTo } from '#src/host/arrival.ts'
import { useText } from '#src/host/drafts/use-text.ts'
import { mentionsName } from '#src/lib/mentions.ts'
import { lastStep } from '#src/lib/steps.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import type { ViewComposerProps } from '../message-view/view-composer.ts'
import { ComposerEditor } from './composer-editor.tsx'
import { composerName, composerPlaceholder } from './composer-labels.ts'
import { AttachButton, ComposerPickers } from './composer-tools.tsx'
import { ComposerTray } from './composer-tray.tsx'
import { composerTriggers, type Suggestion } from './composer-triggers.ts'
import { PollComposer } from './poll-composer.tsx'
import type { Poll } from './poll-form.ts'
import { type ComposerCommand, parseComposerCommand } from './sent-text.ts'
import { startPoll } from './start-poll.ts'
import { TypingLine } from './typing-line.tsx'
import { useComposerSending } from './use-composer-sending.ts'

/** Where the messages of a channel, thread or direct chat are written. */
export function ChannelComposer(view: ViewComposerProps) {
  const { ref, channelId, maxLength, mentionables, activeReply, onUpload, onJumpToPresent } = view
  const [field] = useState(createTokenInputController)
  const written = useText(channelId)
  const { text, write: setText } = written
  const uploads = useUploads(onUpload, channelId)
  const [isGifOpen, setGifOpen] = useState(false)
  const [isPolling, setPolling] = useState(false)
  const [chosen, setChosen] = useState<{ readonly place: string | undefined; readonly gif: ChosenGif }>()
  const gif = chosen?.place === channelId ? chosen?.gif : undefined
  const timeoutNote = useTimeoutNote()
  const isMuted = timeoutNote !== undefined

  const references = use(ReferenceContext)
  const customEmoji = useCustomEmoji()
  const silence = use(BotSilenceContext)
  const isForBot = activeReply?.author.bot || mentionables.some(({ bot, name }) => bot && mentionsName(name, text))
  const triggers = useMemo(
    () => composerTriggers({ mentionables, references, customEmoji }),
    [mentionables, references, customEmoji],
  )
  useEffect(() => emojiData.subscribe(() => {}), []) // loads it, for whoever types a colon

  const run = (command: ComposerCommand) => {
    if (command.kind === 'poll') return setPolling(true)
    gifSearch().open()
    if (command.word) gifSearch().type(command.word)
    setGifOpen(true)
  }
  const dropGif = (dropped: ChosenGif) => setChosen(current => (current?.gif === dropped ? undefined : current))
  const sending = useComposerSending({ view, written, uploads, gif, dropGif, isMuted, run })
  const { canSend, isSending, send, startBot, submit } = sending

  const write = (next: string, isTyped: boolean) => {
    setText(next)
    if (next && isTyped) view.onType?.()
  }
  /** Commands that are complete run at once. */
  const choose = ({ insert = '', emoji }: Suggestion) => {
    if (emoji) pushRecentEmoji(emoji)
    if (emoji || !insert.startsWith('/') || insert.endsWith(' ')) return false
    void (insert === '/bot' ? startBot(insert) : send(insert))
    return true
  }
  /** At once, for the next key, and again when what was open, such as a menu, has given the focus back. */
  const takeFocus = (at: 'caret' | 'end') => {
    const step = lastStep()
    field.focus({ at })
    setTimeout(() => lastStep() === step && field.focus({ at: 'caret' }))
  }
  // The same functions at every key press.
  const steady = useSteady({
    attach(files: Iterable<File>) {
      uploads.attach(files)
      takeFocus('caret')
    },
    startPoll: async (poll: Poll) => channelId !== undefined && startPoll(channelId, poll),
    pollOpen(open: boolean) {
      setPolling(open)
      if (!open) takeFocus('caret')
    },
    gifOpen: (open: boolean) => setGifOpen(open),
    gif(provider: GifProviderId, item: GifItem) {
      setChosen({ place: channelId, gif: { provider, ...item } })
      takeFocus('end')
    },
    emoji(emoji: string) {
      field.insert(emoji)
      field.focus({ at: 'caret' })
    },
  })
  useImperativeHandle(ref, () => ({
    focus: () => takeFocus('caret'),
    attach: steady.attach,
    begin(words) {
      if (!text.startsWith(words)) setText(words + text)
      takeFocus('end')
    },
    say: words => void send(words, { isSay: true }),
  }))

  const handleKey = (event: KeyboardEvent) => {
    if (event.defaultPrevented || event.nativeEvent.isComposing) return
    if (event.key === 'Escape' && activeReply) view.onCancelReply()
    if (event.key !== 'ArrowUp' || hasModifier(event.nativeEvent) || text) return // with Alt it goes to another channel
    if (view.onEditLast()) event.preventDefault()
  }
  const pasteFiles = (event: ClipboardEvent) => {
    const files = pastedFiles(event.clipboardData)
    if (!onUpload || files.length === 0) return
    event.preventDefault()
    event.stopPropagation() // the field would paste their names
    uploads.attach(files)
  }

  return (
    <ComposerDock>
      <TypingLine typers={view.typers} />
      <ComposerOlderNotice open={onJumpToPresent !== undefined} onJump={onJumpToPresent} />
      <ComposerNotice open={silence !== undefined && isForBot}>{silence}</ComposerNotice>
      {/* An empty field says it itself. */}
      <ComposerNotice open={isMuted && text !== ''}>{timeoutNote}</ComposerNotice>
      <ComposerForm
        inline
        data-slot="composer"
        {...writesTo(channelId)}
        onSubmit={event => {
          event.preventDefault()
          void submit()
        }}
      >
        <ComposerReplyBar
          name={activeReply?.author.name}
          media={onUpload !== undefined}
          onCancel={view.onCancelReply}
        />
        <ComposerTray uploads={uploads} gif={gif} onRemoveGif={() => setChosen(undefined)} />
        <div {...stylex.props(styles.rows)}>
          <ComposerBar {...stylex.props(styles.words)}>
            {onUpload && <AttachButton onFiles={steady.attach} />}
            {channelId !== undefined && !isMuted && (
              <PollComposer
                key={channelId}
                channelId={channelId}
                open={isPolling}
                onOpenChange={steady.pollOpen}
                onStart={steady.startPoll}
              />
            )}
            <div {...stylex.props(styles.field)} onKeyDown={handleKey} onPasteCapture={pasteFiles}>
              <ComposerEditor
                key={channelId}
                aria-label={composerName(view)}
                placeholder={timeoutNote ?? composerPlaceholder(view)}
                disabled={isMuted}
                text={text}
                onTextChange={write}
                triggers={triggers}
                onChoose={choose}
                onSubmit={() => void submit()}
                maxLength={maxLength}
                controller={field}
              />
            </div>
          </ComposerBar>
          <ComposerBar {...stylex.props(styles.tools)}>
            <ComposerPickers
              gifOpen={isGifOpen}
              onGifOpenChange={steady.gifOpen}
              onPickGif={steady.gif}
              onPickEmoji={steady.emoji}
            />
            <ComposerCount length={text.length} max={maxLength} />
            {isSending && !view.catchUpReading && <ComposerSending />}
            <ComposerSendButton
              ready={canSend}
              disabled={!canSend}
              aria-label={uploads.uploading ? 'Send (waiting for uploads)' : 'Send'}
              data-agent-confirm={parseComposerCommand(text.trim()) ? undefined : 'Sends this message as you'}
            />
          </ComposerBar>
        </div>
      </ComposerForm>
    </ComposerDock>
  )
}

const styles = stylex.create({
  // The tools stand beside the text, and in a narrow pane below it.
  rows: { alignItems: 'end', display: 'flex', flexWrap: 'wrap', padding: spaceTokens.size1 },
  words: { alignItems: 'start', flexBasis: '18rem', flexGrow: 1 },
  field: { flexGrow: 1, minWidth: 0 },
  tools: { marginInlineStart: 'auto' },
})
