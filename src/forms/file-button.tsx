import { useRef, type ComponentType, type ReactNode, type Ref, useImperativeHandle } from 'react'
import { Button, type ButtonProps } from '#design/button/button.tsx'

export type FileInputHandle = { readonly open: () => void }

type PickedFiles = {
  readonly accept?: string
  readonly multiple?: boolean
  /** Gets at least one. */
  readonly onFiles: (files: readonly File[]) => void
}

type HiddenFileInputProps = PickedFiles & { readonly handle: Ref<FileInputHandle>; readonly label?: string }

/** Lets anything open the system's file picker. */
export function HiddenFileInput({ handle, accept, multiple, label, onFiles }: HiddenFileInputProps) {
  const input = useRef<HTMLInputElement>(null)
  useImperativeHandle(handle, () => ({ open: () => input.current?.click() }), [])
  return (
    <input
      ref={input}
      type="file"
      hidden
      accept={accept}
      multiple={multiple}
      aria-label={label}
      onChange={({ currentTarget }) => {
        const files = Array.from(currentTarget.files ?? [])
        currentTarget.value = '' // so that the same file can be picked again
        if (files.length > 0) onFiles(files)
      }}
    />
  )
}

type FileButtonProps = Omit<ButtonProps, 'onClick' | 'type' | 'children'> &
  PickedFiles & {
    /** Looks other than those of the design's button. */
    readonly button?: ComponentType<ButtonProps>
    readonly children?: ReactNode
  }

export function FileButton({ accept, multiple, onFiles, button: Look = Button, ...rest }: FileButtonProps) {
  const picker = useRef<FileInputHandle>(null)
  return (
    <>
      <Look {...rest} type="button" onClick={() => picker.current?.open()} />
      <HiddenFileInput
        handle={picker}
        accept={accept}
        multiple={multiple}
        label={rest['aria-label']}
        onFiles={onFiles}
      />
    </>
  )
}
