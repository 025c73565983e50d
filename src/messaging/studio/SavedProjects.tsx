import { Save, X } from 'lucide-react'
import { useState } from 'react'
import { type RequestConfirm, isConfirmed } from '@/ui/confirmRequest'
import { serverTime, type ServerTime } from '@/core/database/documents'
import type { CampaignScenario, EmailTemplate } from '@/core/records/messages'
import { currentLanguage, withColon } from '@/core/texts/text'
import { errorMessage } from '@/core/texts/userError'
import { addDocument, db, deleteDocument, updateDocument, where } from '@/platform/database'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Dialog } from '@/ui/Dialog'
import { Field } from '@/ui/Field'
import { IconButton } from '@/ui/IconButton'
import { TextInput } from '@/ui/TextInput'
import { useList } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import type { Say } from './say'

const collection = 'mail_saved_templates'

interface SavedEmailTemplate {
  ownerId: string
  scenario: CampaignScenario
  name: string
  template: EmailTemplate
  createdAt: ServerTime
}

export function useSavedProjects(uid: string) {
  const { records } = useList<SavedEmailTemplate>([collection], [where('ownerId', '==', uid)])
  return records
}

/** Gives the name of the project that now holds the template, if one was opened and is still there. */
export async function saveIntoProject(
  projects: ReturnType<typeof useSavedProjects>,
  { projectId, ...template }: EmailTemplate,
): Promise<string | undefined> {
  const project = projects.find(({ id }) => id === projectId)
  if (project) await updateDocument(db, [collection, project.id], { template })
  return project?.name
}

interface ListProps {
  projects: ReturnType<typeof useSavedProjects>
  /** False when the person would rather keep what he has. */
  onLoad: (template: EmailTemplate) => Promise<boolean>
  requestConfirm: RequestConfirm
  say: Say
}

export function SavedProjects({ projects, onLoad, requestConfirm, say }: ListProps) {
  const { t } = useText('emailStudio')
  const { t: text } = useText()
  if (projects.length === 0) return null
  const sorted = projects.toSorted((a, b) => (a.name ?? '').localeCompare(b.name ?? '', currentLanguage()))

  async function deleteSavedTemplate(id: string, name: string) {
    if (!(await isConfirmed(requestConfirm, t('confirmDeleteProject', { name }), 'danger'))) return
    try {
      await deleteDocument(db, [collection, id])
      say(t('toastProjectDeleted'))
    } catch (error) {
      say(t('toastProjectDeleteError', { error: errorMessage(error) }))
    }
  }

  return (
    <Card title={t('savedProjectsTitle')}>
      <ul className="flex flex-wrap gap-2">
        {sorted.map(({ id, name, template }) => (
          <li key={id} className="flex items-center">
            <Button
              onClick={async () => {
                if (await onLoad({ ...template, projectName: name, projectId: id })) say(t('toastLoaded', { name }))
              }}
            >
              {name}
            </Button>
            <IconButton
              idle
              icon={X}
              label={`${withColon(text('common.delete'))} ${name}`}
              onClick={() => deleteSavedTemplate(id, name)}
            />
          </li>
        ))}
      </ul>
    </Card>
  )
}

interface SaveAsProps {
  uid: string
  scenario: CampaignScenario
  template: EmailTemplate
  say: Say
  /** From now on it is the opened one. */
  onSaved: (project: Pick<EmailTemplate, 'projectId' | 'projectName'>) => void
  onClose: () => void
}

export function SaveAsDialog({ uid, scenario, template, say, onSaved, onClose }: SaveAsProps) {
  const { t } = useText('emailStudio')
  const { t: text } = useText()
  const [typed, setTyped] = useState(template.projectName ?? '')
  const name = typed.trim()

  async function saveTemplateAs() {
    const { projectId: _opened, ...content } = template
    const project = { ownerId: uid, scenario, name, template: { ...content, projectName: name } }
    try {
      const projectId = await addDocument(db, [collection], { ...project, createdAt: serverTime() })
      onSaved({ projectId, projectName: name })
      say(t('toastSavedAs', { name }))
      onClose()
    } catch (error) {
      say(t('toastSaveError', { error: errorMessage(error) }))
    }
  }

  return (
    <Dialog
      size="sm"
      icon={Save}
      title={t('saveAsButton')}
      submitLabel={t('saveProjectButton')}
      submitDisabled={!name}
      onSubmit={saveTemplateAs}
      onClose={onClose}
    >
      <Field label={t('promptSaveAsName')}>
        <TextInput placeholder={text('sek.AgentEmailStudio.newsletterLato2026')} value={typed} onChange={setTyped} />
      </Field>
    </Dialog>
  )
}
