import { Upload } from 'lucide-react'
import { type DragEvent, useState } from 'react'
import { classes } from './classes'
import { Spinner } from './Spinner'
import { useBusy } from './useBusy'
import { type FileChoice, useFilePicker } from './useFilePicker'
import { useText } from './useText'

interface Props extends FileChoice {
  title?: string
  /** Which files fit, and how large. */
  hint?: string
  busy?: boolean
  disabled?: boolean
  className?: string
}

/** An area to drop files on, or to press for the picker. */
export function FileDrop({ title, hint, busy: busyOutside, disabled, className, onFiles, ...choice }: Props) {
  const { t } = useText('kit')
  const [dragging, setDragging] = useState(false)
  const [working, run] = useBusy()
  const take = (files: File[]) => run(() => onFiles(files))
  const { fileInput, openPicker } = useFilePicker({ ...choice, onFiles: take })
  const busy = busyOutside || working
  const locked = busy || disabled

  function dragOver(event: DragEvent) {
    event.preventDefault()
    // The pointer says that nothing is taken now, and the files stay where they are.
    if (locked) event.dataTransfer.dropEffect = 'none'
    setDragging(!locked)
  }

  function drop(event: DragEvent) {
    event.preventDefault()
    setDragging(false)
    const files = [...event.dataTransfer.files].slice(0, choice.multiple ? undefined : 1)
    if (!locked && files.length > 0) void take(files)
  }

  return (
    <div className={className}>
      <button
        type="button"
        aria-disabled={locked}
        aria-busy={busy}
        onClick={() => locked || openPicker()}
        onDragOver={dragOver}
        onDragLeave={() => setDragging(false)}
        onDrop={drop}
        className={classes(
          'flex size-full flex-col items-center justify-center gap-1 rounded-lg border border-dashed p-5 transition-colors *:pointer-events-none',
          dragging ? 'border-accent bg-accent-soft' : 'border-line-field',
          locked ? 'cursor-not-allowed text-muted' : 'hover:bg-fill',
        )}
      >
        {busy ? <Spinner size={20} /> : <Upload size={20} className="text-muted" />}
        <span className="text-sm font-medium">{title ?? t('dropFiles')}</span>
        {hint && <span className="caption">{hint}</span>}
      </button>
      {fileInput}
    </div>
  )
}
