import { useRef } from 'react'
import { translate } from '@/core/texts/text'
import { setAiToast } from './aiToast'
import { useIsOnline } from './useIsOnline'

export interface FileChoice {
  /** As the browser takes it, such as "image/*,.pdf". It only narrows the picker: check what arrives. */
  accept?: string
  multiple?: boolean
  /** Opens a phone's camera instead of its files. */
  capture?: 'user' | 'environment'
  /** The file goes to the server at once. Without a connection that is said before a picture is taken. */
  sends?: boolean
  /** Gets at least one file. While a returned promise is pending the control is busy. */
  onFiles: (files: File[]) => unknown
}

/** A hidden file input to draw anywhere, and the function that opens it. */
export function useFilePicker({ accept, multiple, capture, sends, onFiles }: FileChoice) {
  const input = useRef<HTMLInputElement>(null)
  const isOnline = useIsOnline()
  const fileInput = (
    <input
      ref={input}
      type="file"
      hidden
      accept={accept}
      multiple={multiple}
      capture={capture}
      onChange={({ target }) => {
        const files = [...(target.files ?? [])]
        // Or the browser would stay silent when the same file is chosen again.
        target.value = ''
        if (files.length > 0) onFiles(files)
      }}
    />
  )
  function openPicker() {
    if (sends && !isOnline) setAiToast({ type: 'error', message: translate('kit.needsConnection') })
    else input.current?.click()
  }
  return { fileInput, openPicker }
}
