import { FileText, ScanText, Trash2 } from 'lucide-react'
import { useState } from 'react'
import { httpLink } from '@/core/texts/links'
import type { EditedPolicy } from './policyForm'
import { hasAi } from '@/core/settings'
import { formatDateDMY } from '@/core/time/formatDates'
import { Card } from '@/ui/Card'
import { FileDrop } from '@/ui/FileDrop'
import { IconButton } from '@/ui/IconButton'
import { useText } from '@/ui/useText'
import { isPdfOrImage } from '../reading/extractDocumentText'
import {
  type FileDeps,
  readPolicyFile,
  readStoredDocument,
  removePolicyDocument,
  uploadPolicyDocument,
} from '../reading/policyFiles'

interface Props {
  policy: EditedPolicy
  files: FileDeps
}

const acceptedFiles = '.pdf,.jpg,.jpeg,.png,.webp,.doc,.docx'

/** The policy's papers. What a new one says fills the form. */
export function DocumentsSection({ policy, files }: Props) {
  const { t } = useText('portfolio')
  // One at a time, whichever policy is in sight.
  const [work, setWork] = useState<'uploading' | 'reading' | null>(null)
  const { documents = [] } = policy

  async function during(kind: 'uploading' | 'reading', task: Promise<unknown>) {
    setWork(kind)
    const outcome = await task
    setWork(null)
    return outcome
  }

  async function add([file]: File[]) {
    const isStored = await during('uploading', uploadPolicyDocument(files, policy.id, file))
    if (isStored && hasAi && isPdfOrImage(file)) await during('reading', readPolicyFile(files, policy.id, file))
  }

  const caption = { uploading: t('uploading'), reading: t('readingDocument') }
  return (
    <Card title={t('docsTitle')} text={hasAi && t('readerHint')}>
      <div className="grid grid-cols-1 items-start gap-3 @2xl/area:grid-cols-2">
        <FileDrop
          sends
          accept={acceptedFiles}
          title={work ? caption[work] : t('addDocument')}
          busy={work !== null}
          onFiles={add}
        />
        {documents.length === 0 ? (
          <p className="self-center text-sm text-muted">{t('noDocuments')}</p>
        ) : (
          <ul className="divide-y">
            {documents.map((document) => (
              <li key={document.id} className="flex items-center gap-2 py-1.5">
                <FileText className="flex-none text-muted" />
                <a
                  href={httpLink(document.url) || undefined}
                  target="_blank"
                  rel="noopener noreferrer"
                  title={document.name}
                  className="link min-w-0 flex-1 truncate"
                >
                  {document.name}
                </a>
                <span className="caption num flex-none">{formatDateDMY(document.uploadedAt)}</span>
                {hasAi && (
                  <IconButton
                    idle
                    label={t('readAgain')}
                    icon={ScanText}
                    disabled={work !== null}
                    busy={work === 'reading'}
                    onClick={() => during('reading', readStoredDocument(files, policy.id, document))}
                  />
                )}
                <IconButton
                  idle
                  label={t('removeDoc')}
                  icon={Trash2}
                  onClick={() => removePolicyDocument(files, policy.id, document.id)}
                />
              </li>
            ))}
          </ul>
        )}
      </div>
    </Card>
  )
}
