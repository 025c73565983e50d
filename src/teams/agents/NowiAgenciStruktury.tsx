import { UserRoundPlus } from 'lucide-react'
import { type SubmitEvent, useState } from 'react'
import { toLowerTrimmed } from '@/core/contact/emails'
import type { WniosekAgenta } from '@/core/records/agentRequest'
import type { AgentAddingMode, StructureOffice } from '@/core/records/organization'
import { hasMail } from '@/core/settings'
import type { ActionReport } from '@/ui/toastMessage'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Field } from '@/ui/Field'
import { focusFirstField } from '@/ui/fieldTies'
import { Select } from '@/ui/Select'
import { useBusy } from '@/ui/useBusy'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import { structureFailure, wywolajAgenciStruktury } from '../structureCalls'
import { DecyzjeOAgentach, WnioskiDoDecyzji } from './AgentRequestLists'
import { FormularzOsobyAgenta, pustaOsobaAgenta } from './FormularzOsobyAgenta'
import type { WnioskiAgentow } from './useWnioskiAgentow'

interface Props {
  strukturaId: string
  biura?: readonly StructureOffice[]
  /** What the structure's policy says of new agents. */
  tryb?: AgentAddingMode | null
  /** The host's, which counts those that wait. */
  zgloszenia: WnioskiAgentow
  /** There is one more account. */
  poDodaniu?: () => void
}

const modeKeys: Record<AgentAddingMode | 'kazdy', string> = {
  dyrektor: 'agenciStruktury.trybDyrektor',
  zatwierdza: 'agenciStruktury.trybZatwierdza',
  kazdy: 'agenciStruktury.trybMenadzer',
}

interface Invited {
  zaproszenie?: string
}

/** What came of an action, or the reason for which it failed. */
async function reportOf(action: () => Promise<ActionReport>): Promise<ActionReport> {
  try {
    return await action()
  } catch (error) {
    return { type: 'error', message: structureFailure(error) }
  }
}

/** The director adds agents to any office, and decides whom the managers may take on. */
export function NowiAgenciStruktury({ strukturaId, biura = [], tryb, zgloszenia, poDodaniu }: Props) {
  const { t } = useText('agenciStruktury')
  const { t: full } = useText()
  const [isOpen, setIsOpen] = useState(false)
  const [person, setPerson] = useDraft(null, '', pustaOsobaAgenta)
  const [orgId, setOrgId] = useState('')
  const [report, setReport] = useState<ActionReport | null>(null)
  const [isBusy, run] = useBusy()
  const { wnioski, blad, odswiez } = zgloszenia
  const modeText = modeKeys[tryb ?? 'kazdy']
  const officeName = (id: string) => biura.find((office) => office.orgId === id)?.nazwa || id

  function outcomeOf({ zaproszenie }: Invited, sent: string, unsent: string): string {
    if (zaproszenie === 'wyslane') return sent
    if (zaproszenie === 'niepewne') return t('zaproszenieNiepewne')
    // What it says to try would not help without a mail service.
    return hasMail ? unsent : t('bezPoczty')
  }

  const act = (action: () => Promise<ActionReport>) => {
    setReport(null)
    return run(async () => setReport(await reportOf(action)))
  }

  async function add(): Promise<ActionReport> {
    if (!orgId) return { type: 'error', message: t('wybierzBiuro') }
    const answer = await wywolajAgenciStruktury<Invited>('dodajAgenta', strukturaId, { ...person, orgId })
    setPerson(pustaOsobaAgenta)
    poDodaniu?.()
    const email = toLowerTrimmed(person.email)
    const sent = t('dodanoWyslano', { biuro: officeName(orgId), email })
    return { type: 'success', message: outcomeOf(answer, sent, t('dodanoBezMaila')) }
  }

  const decide = (akcja: string, { id }: WniosekAgenta, sayWhat: (answer: Invited) => ActionReport, more?: object) =>
    act(async () => {
      const answer = await wywolajAgenciStruktury<Invited>(akcja, strukturaId, { ...more, wniosekId: id })
      odswiez()
      return sayWhat(answer)
    })

  const approve = (request: WniosekAgenta) =>
    decide('zatwierdzAgenta', request, (answer) => {
      poDodaniu?.()
      const imie = `${request.imie} ${request.nazwisko}`.trim()
      const message = outcomeOf(answer, t('zatwierdzonoWyslano', { imie }), t('zatwierdzonoBezMaila'))
      return { type: 'success', message }
    })
  const reject = (request: WniosekAgenta, powod: string) =>
    decide('odrzucAgenta', request, () => ({ type: 'success', message: t('odrzucono') }), { powod })
  const inviteAgain = (request: WniosekAgenta) =>
    decide('ponowZaproszenie', request, (answer) => ({
      type: answer.zaproszenie === 'wyslane' ? 'success' : 'error',
      message: outcomeOf(answer, t('zaproszenieWyslane'), t('zaproszenieBlad')),
    }))

  function submit(event: SubmitEvent) {
    event.preventDefault()
    void act(add)
  }

  const waiting = wnioski?.filter(({ stan }) => stan === 'oczekuje') ?? null
  const decided = wnioski?.filter(({ stan }) => stan !== 'oczekuje') ?? []
  const showsWaiting = !blad && (tryb === 'zatwierdza' || (waiting !== null && waiting.length > 0))
  const hasContent = isOpen || report || showsWaiting || blad || decided.length > 0

  return (
    <Card
      icon={UserRoundPlus}
      title={t('tytul')}
      text={full(modeText)}
      actions={
        <Button icon={UserRoundPlus} pressed={isOpen} onClick={() => setIsOpen(!isOpen)}>
          {t('dodajAgenta')}
        </Button>
      }
    >
      {hasContent && (
        <div className="flex flex-col gap-4">
          {isOpen && (
            <form ref={focusFirstField} autoComplete="off" className="flex flex-col gap-4" onSubmit={submit}>
              <FormularzOsobyAgenta value={person} onChange={setPerson} disabled={isBusy} />
              <Field label={t('biuro')} required>
                <Select
                  placeholder={t('wybierz')}
                  options={biura.map((office) => ({ value: office.orgId, label: office.nazwa }))}
                  value={orgId}
                  disabled={isBusy}
                  onChange={setOrgId}
                />
              </Field>
              <p className="text-sm text-muted">{hasMail ? t('bezHasla') : full('emailStudio.noMailServer')}</p>
              <Button type="submit" variant="primary" size="lg" className="self-start narrow:w-full" busy={isBusy}>
                {t('zalozIWyslij')}
              </Button>
            </form>
          )}
          {report && <Banner tone={report.type === 'error' ? 'danger' : 'success'}>{report.message}</Banner>}
          {showsWaiting && (
            <WnioskiDoDecyzji
              requests={waiting}
              officeName={officeName}
              isBusy={isBusy}
              onApprove={approve}
              onReject={reject}
            />
          )}
          {blad && <Banner tone="danger">{blad}</Banner>}
          <DecyzjeOAgentach requests={decided} officeName={officeName} isBusy={isBusy} onInviteAgain={inviteAgain} />
        </div>
      )}
    </Card>
  )
}
