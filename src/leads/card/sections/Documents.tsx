import { File as FileIcon, FileText, Plus, Trash2 } from 'lucide-react'
import { type DragEvent, type ReactNode, useState } from 'react'
import type { LeadDocument } from '@/core/records/lead'
import { classes } from '@/ui/classes'
import { Count } from '@/ui/Count'
import { IconButton } from '@/ui/IconButton'
import { Section } from '@/ui/Section'
import { sendEach } from '@/ui/sendEach'
import { useBusy } from '@/ui/useBusy'
import { useFilePicker } from '@/ui/useFilePicker'
import { useIsOnline } from '@/ui/useIsOnline'
import { useText } from '@/ui/useText'
import { noteSubject } from '../../keptNotes'
import type { CardProps, CardSection } from '../cardProps'
import { opensUnfolded } from '../opensUnfolded'
import { shownOnHover } from '../shownOnHover'
import { UnsentFiles, useUnsentFiles } from '../UnsentFiles'

export default {
  place: 'left',
  order: 130,
  // Scans tell what the mask hides. Whoever may add none sees only those that are there.
  when: ({ lead, viewer }) => !lead.isMaskedByRodo && (viewer.mayWrite || lead.documents.length > 0),
  Component: Documents,
} satisfies CardSection

function Documents({ lead, anchors, actions, viewer, DocumentSwitch }: CardProps) {
  const { t } = useText('leadCard')
  const isOnline = useIsOnline()
  const [isUploading, run] = useBusy()
  const [isOpen, setIsOpen] = useState(opensUnfolded)
  const [isDragging, setIsDragging] = useState(false)
  const { fileInput, openPicker } = useFilePicker({
    sends: true,
    accept: '.pdf,.jpg,.jpeg,.png,.doc,.docx',
    onFiles([file]) {
      setIsOpen(true)
      void run(() => actions.handleFileUpload(lead.id, file))
    },
  })

  const unsent = useUnsentFiles(noteSubject(viewer.user.uid, lead.id), () => setIsOpen(true))

  function dragOver(event: DragEvent) {
    event.preventDefault()
    setIsDragging(viewer.mayWrite)
  }

  function drop(event: DragEvent) {
    event.preventDefault()
    setIsDragging(false)
    if (!viewer.mayWrite) return
    // Not through `run` alone, which would drop a file that comes during another upload.
    const upload = sendEach([...event.dataTransfer.files], (file) => actions.handleFileUpload(lead.id, file))
    void run(() => upload)
  }

  return (
    <Section
      id={anchors.documents}
      title={t('documents')}
      open={isOpen}
      onToggle={setIsOpen}
      className="@max-5xl/area:border-b-0"
      badge={<Count value={lead.documents.length} />}
      actions={
        viewer.mayWrite && (
          <>
            <IconButton size="sm" label={t('addDocument')} icon={Plus} busy={isUploading} onClick={openPicker} />
            {fileInput}
          </>
        )
      }
    >
      <UnsentFiles
        {...unsent}
        isSending={isUploading}
        onSend={(file) => run(() => actions.sendKeptFile(lead.id, file))}
      />
      <div className="relative" onDragOver={dragOver} onDragLeave={() => setIsDragging(false)} onDrop={drop}>
        {lead.documents.length === 0 && (
          <p className="caption rounded-lg border border-dashed border-line-strong p-5 text-center">
            {t(!isOnline && lead._fromIndex ? 'documentsNeedConnection' : 'clickOrDrop')}
          </p>
        )}
        <ul className="grid grid-cols-3 gap-2 @2xl/area:@max-5xl/area:grid-cols-6">
          {lead.documents.map((document) => (
            <DocumentTile
              key={document.id ?? document.url}
              document={document}
              onOpen={() => actions.handleOpenDocument(lead.id, document)}
              onDelete={viewer.mayWrite ? () => actions.handleDeleteFile(lead.id, document) : undefined}
            >
              {viewer.mayWrite && DocumentSwitch && document.url && (
                <DocumentSwitch author={viewer.user} leadId={lead.id} document={document} />
              )}
            </DocumentTile>
          ))}
        </ul>
        {isDragging && (
          <p className="pointer-events-none absolute inset-0 grid place-items-center rounded-lg border border-dashed border-accent bg-accent-soft text-sm font-medium text-accent-text">
            {t('dropFile')}
          </p>
        )}
      </div>
    </Section>
  )
}

interface TileProps {
  document: LeadDocument
  onOpen: () => void
  onDelete: (() => void) | undefined
  children: ReactNode
}

function DocumentTile({ document: { name, type }, onOpen, onDelete, children }: TileProps) {
  const { t } = useText('leadCard')
  const Picture = type?.includes('pdf') ? FileText : FileIcon

  return (
    <li className="group/item relative">
      <button
        type="button"
        title={name}
        onClick={onOpen}
        className="flex aspect-5/4 w-full flex-col items-center justify-center gap-1.5 rounded-lg border p-1.5 text-xs text-muted transition-colors hover:bg-fill hover:text-text"
      >
        <Picture size={20} />
        <span className="max-w-full truncate">{name}</span>
      </button>
      {onDelete && (
        <IconButton
          size="sm"
          idle
          label={t('deleteDocument', { name })}
          icon={Trash2}
          className={classes('absolute top-0.5 right-0.5 touch:size-9', shownOnHover)}
          onClick={onDelete}
        />
      )}
      {children}
    </li>
  )
}
