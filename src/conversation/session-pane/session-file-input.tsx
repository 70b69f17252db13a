import type { Ref } from 'react'
import { type FileInputHandle, HiddenFileInput } from '#src/forms/file-button.tsx'
import { SESSION_FILE_ACCEPT } from './session-files.ts'
import { threadComposerWords } from './session-texts.ts'

type SessionFileInputProps = {
  readonly pickerRef: Ref<FileInputHandle>
  readonly add: (files: readonly File[]) => void
}

export const SessionFileInput = ({ pickerRef, add }: SessionFileInputProps) => (
  <HiddenFileInput
    handle={pickerRef}
    multiple
    accept={SESSION_FILE_ACCEPT}
    label={threadComposerWords.addFiles}
    onFiles={add}
  />
)
