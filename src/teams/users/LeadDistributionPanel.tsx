import { Shuffle } from 'lucide-react'
import { saveOfficeSetting } from '@/auth/security/saveOfficeSetting'
import { changedValues } from '@/core/merging/changedValues'
import { sameValue } from '@/core/database/storedValues'
import { type DistributionMode, type LeadDistribution, readLeadDistribution } from '@/core/leads/leadDistribution'
import { type FormDraft, mergeForm } from '@/core/merging/mergeForm'
import { namesAmong, peopleToChoose } from '@/core/people/people'
import type { Organization } from '@/core/records/organization'
import type { Coworker } from '@/core/records/user'
import type { SetToast } from '@/ui/toastMessage'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { RadioGroup } from '@/ui/RadioGroup'
import { Select } from '@/ui/Select'
import { TextInput } from '@/ui/TextInput'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'

interface Props {
  userOrgId: string
  office: Organization | null
  people: readonly Coworker[]
  setAiToast: SetToast
}

/** Who gets the clients that come through the office's API key. */
export function LeadDistributionPanel({ userOrgId, office, people, setAiToast }: Props) {
  const { t } = useText('settings')
  const stored = readLeadDistribution(office?.leadDistribution)
  const [changed, setChanged] = useDraft<FormDraft<LeadDistribution> | null>(null, '', null)
  // What was not changed here follows the record: a later save must not undo what somebody else has set.
  const draft = changed ? mergeForm(changed, stored).merged : stored
  if (changed && sameValue(draft, stored)) setChanged(null)
  const setDraft = (edited: LeadDistribution) => setChanged({ opened: stored, edited })
  const agents = peopleToChoose(people).filter(({ orgId }) => orgId === userOrgId)
  const nameOf = namesAmong(agents)
  const modes: { value: DistributionMode; label: string; hint: string }[] = [
    { value: 'pula', label: t('distPool'), hint: t('distPoolDesc') },
    { value: 'rotacja', label: t('distRotation'), hint: t('distRotationDesc') },
    { value: 'wagi', label: t('distWeights'), hint: t('distWeightsDesc') },
    { value: 'agent', label: t('distOne'), hint: t('distOneDesc') },
  ]
  const hasNobody =
    (draft.tryb === 'agent' && !agents.some(({ uid }) => uid === draft.agentUid)) ||
    (draft.tryb === 'wagi' && !agents.some(({ uid }) => Number(draft.wagi?.[uid]) > 0))

  const save = () =>
    saveOfficeSetting(
      { userOrgId, setAiToast },
      {
        changes: { leadDistribution: changedValues(stored, draft) },
        journal: {
          type: 'info',
          action: 'ROZDZIAL_LEADOW',
          details: `Zmieniono rozdział nowych klientów: ${draft.tryb}.`,
        },
        successText: t('distSaved'),
      },
    )

  return (
    <Card icon={Shuffle} title={t('distTitle')} text={t('distDesc')}>
      <div className="flex flex-col gap-3">
        <RadioGroup
          stacked
          label={t('distTitle')}
          options={modes}
          value={draft.tryb}
          onChange={(tryb) => setDraft({ ...draft, tryb })}
        />
        {draft.tryb === 'agent' && (
          <Field label={t('distAgent')}>
            <Select
              placeholder={t('distChoose')}
              options={agents.map((agent) => ({ value: agent.uid, label: nameOf(agent) }))}
              value={draft.agentUid ?? ''}
              onChange={(agentUid) => setDraft({ ...draft, agentUid })}
            />
          </Field>
        )}
        {draft.tryb === 'wagi' && (
          <FormGrid columns={3}>
            {agents.map(({ uid, name, email }) => (
              <Field key={uid} label={nameOf({ name, email })}>
                <TextInput
                  inputMode="numeric"
                  maxLength={3}
                  value={String(draft.wagi?.[uid] ?? 0)}
                  onChange={(typed) =>
                    setDraft({ ...draft, wagi: { ...draft.wagi, [uid]: Math.min(100, Number.parseInt(typed) || 0) } })
                  }
                />
              </Field>
            ))}
          </FormGrid>
        )}
        <Button className="self-start" variant="primary" disabled={hasNobody} onClick={save}>
          {t('distSave')}
        </Button>
      </div>
    </Card>
  )
}
