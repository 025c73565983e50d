import { Upload } from 'lucide-react'
import { Button, type ButtonProps } from './Button'
import { useBusy } from './useBusy'
import { type FileChoice, useFilePicker } from './useFilePicker'

export function FileButton({
  accept,
  multiple,
  capture,
  sends,
  onFiles,
  busy,
  ...button
}: FileChoice & Omit<ButtonProps, 'onClick'>) {
  const [working, run] = useBusy()
  const { fileInput, openPicker } = useFilePicker({
    accept,
    multiple,
    capture,
    sends,
    onFiles: (files) => run(() => onFiles(files)),
  })
  return (
    <>
      <Button icon={Upload} {...button} busy={busy || working} onClick={openPicker} />
      {fileInput}
    </>
  )
}
