/*
 * Lists the recurring templates of one user and lets him add, switch on or off, issue at once or
 * delete them. The panel reads the templates and the absences, and works out for each row whether
 * there is anyone to take the task and whether it should go to somebody other than the person
 * named. Each row does its own writes through `useWriting` and disables the controls that write
 * while one is under way.
 */
import { Plus, Repeat, Trash2 } from 'lucide-react'
import { useState } from 'react'
import type { Stored } from '@/core/database/documents'
import type { RecurringTaskTemplate } from '@/core/records/office'
import type { Delegation } from '@/core/records/secretariat'
import { db } from '@/platform/database'
import type { OfficePerson } from '@/secretariat/delegations'
import { findAbsenceOn } from '@/secretariat/agendas'
import { ListOutcome } from '@/secretariat/ListOutcome'
import { MatterRow } from '@/secretariat/MatterRow'
import { useAbsences, useRecurringTemplates } from '@/secretariat/officeLists'
import {
  deleteRecurringTemplate,
  describeRecurrence,
  issueRecurringTaskNow,
  updateRecurringTemplate,
} from '@/secretariat/recurringTasks'
import { tellOrdered } from '@/secretariat/tasks/tellOrdered'
import { useWriting } from '@/secretariat/useWriting'
import { setAiToast } from '@/ui/aiToast'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { IconButton } from '@/ui/IconButton'
import { Switch } from '@/ui/Switch'
import { useText } from '@/ui/useText'
import { RecurringForm } from './RecurringForm'

interface Props {
  user: OfficePerson
  orgId: string
  /** Who can be given something to do. */
  assistants: readonly Delegation[]
}

/** What the secretariat does again and again, described once. */
export function RecurringPanel({ user, orgId, assistants }: Props) {
  const { t } = useText('sek.RecurringPanel')
  const templates = useRecurringTemplates(user.uid)
  // Serves only to work out `isForOthers`; the loading state of this list is not shown.
  const absences = useAbsences(orgId).records
  // The form is mounted only while this is true, so it starts blank at each opening.
  const [isAdding, setAdding] = useState(false)

  return (
    <Card
      flush
      icon={Repeat}
      title={t('rytmBiuraCoSiePowtarza')}
      actions={
        <Button variant="primary" icon={Plus} onClick={() => setAdding(true)}>
          {t('dodaj')}
        </Button>
      }
    >
      <ListOutcome of={templates}>
        {templates.records.length === 0 && (
          <EmptyState
            icon={Repeat}
            title={t('nicSieJeszczeNiePowtarza')}
            text={t('zestawienieWPiatekPrzypomnieniaOPlatnosc')}
            className="border-t"
          />
        )}
        <ul>
          {templates.records.map((template) => (
            <RecurringRow
              key={template.id}
              template={template}
              isServed={assistants.length > 0}
              isForOthers={assistants.length > 1 && !!findAbsenceOn(absences, template.assistantEmail)}
            />
          ))}
        </ul>
      </ListOutcome>
      {isAdding && <RecurringForm user={user} orgId={orgId} assistants={assistants} onClose={() => setAdding(false)} />}
    </Card>
  )
}

interface RowProps {
  template: Stored<RecurringTaskTemplate>
  /**
   * False when there are no assistants at all; the row then refuses to issue the task by hand.
   */
  isServed: boolean
  /** Whom it is meant for is away today, and he has others. */
  isForOthers: boolean
}

/**
 * Deleting takes two clicks: the first swaps the actions for a question, the second writes.
 */
function RecurringRow({ template, isServed, isForOthers }: RowProps) {
  const { t } = useText('sek.RecurringPanel')
  // Called without a section, since the message needed in `issueNow` lies under another one.
  const { t: general } = useText()
  const { writing, write } = useWriting('[Rytm]')
  // Set back only by the button that keeps the template, so the question still stands if the
  // deletion doesn't succeed.
  const [isDeleting, setDeleting] = useState(false)
  const { id, active, priority, leadDays, title, details, assistantName, assistantEmail, lastRunDate } = template

  // Doesn't look at `active`, so a template that is switched off can still be issued by hand.
  async function issueNow() {
    // Stops before any write, as there would be nobody to take the order.
    if (!isServed)
      return setAiToast({ type: 'error', message: general('sek.AssignTaskModal.niktNieMaJeszczeDostepuDo') })
    // The order carries the template's fields but not its document id.
    const { id: _own, ...order } = template
    // With two assistants and the named one away, the three fields are blanked and the order is
    // meant for anybody. With a single assistant this is false, spreading it adds nothing, and the
    // order keeps its name.
    const forAnybody = isForOthers && { assistantUid: null, assistantEmail: null, assistantName: '' }
    // The overrides are spread last so that they replace the person named in the template. The
    // confirmation waits for the write and is skipped if its result is falsy.
    if (await write(id, () => issueRecurringTaskNow(db, { ...order, ...forAnybody })))
      await tellOrdered(t('zlecenieWystawioneJestJuzWSekretariacie'))
  }

  return (
    <MatterRow
      title={title}
      text={details}
      badges={
        <>
          <Badge tone={active ? 'accent' : 'outline'}>{describeRecurrence(template)}</Badge>
          {priority === 'urgent' && <Badge tone="danger">{t('pilne')}</Badge>}
          {leadDays > 0 && <Badge tone="outline">{t('terminPlusDni', { n: leadDays })}</Badge>}
        </>
      }
      meta={
        (assistantName || assistantEmail || t('dlaCalegoSekretariatu')) +
        (lastRunDate ? t('ostatnioWystawione', { lastRunDate }) : t('jeszczeNieWystawiane'))
      }
      actions={
        isDeleting ? (
          <>
            <Button
              variant="danger"
              disabled={!!writing}
              onClick={() => write(id, () => deleteRecurringTemplate(db, id))}
            >
              {t('takUsun')}
            </Button>
            <Button variant="ghost" onClick={() => setDeleting(false)}>
              {t('zostaw')}
            </Button>
          </>
        ) : (
          <>
            <Button title={t('zlecTerazNieCzekajacNaHarmonogram')} disabled={!!writing} onClick={issueNow}>
              {t('zlecTeraz')}
            </Button>
            <span title={active ? t('wylaczAutomatZostanieSzablon') : t('wlaczAutomat')}>
              <Switch
                label={t('automat')}
                checked={active}
                disabled={!!writing}
                onChange={(next) => void write(id, () => updateRecurringTemplate(db, id, { active: next }))}
              />
            </span>
            <IconButton label={t('usun')} icon={Trash2} onClick={() => setDeleting(true)} />
          </>
        )
      }
    />
  )
}
