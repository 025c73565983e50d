import { Check, Trash2 } from 'lucide-react'
import { etykietaStatusu } from '@/core/claims/claimWording'
import type { ClaimStatus } from '@/core/records/claim'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import { useText } from '@/ui/useText'
import { type CorrectedDay, poprawDzienSprawy, usunSprawe, zmienStatusSprawy } from '../caseServices'
import { CaseDay } from './CaseDay'
import type { CasePart } from './casePart'
import { CaseSection } from './CaseSection'

/** The way that a claim usually goes. Refusals, complaints and drafts stand beside it. */
const sciezkaStatusow: readonly ClaimStatus[] = [
  'zgloszona',
  'dokumenty',
  'ogledziny',
  'decyzja',
  'wyplata',
  'zamknieta',
]

export function StatusTrack({ sprawa: { status, rodzaj } }: CasePart) {
  const { t } = useText()
  const reached = sciezkaStatusow.indexOf(status)

  return (
    <div className="flex flex-col gap-3">
      <ol className="grid gap-x-1 gap-y-2 md:grid-cols-6">
        {sciezkaStatusow.map((step, place) => (
          <li
            key={step}
            aria-current={step === status ? 'step' : undefined}
            className={classes(
              'group relative flex items-center gap-2 text-xs md:flex-col md:text-center',
              place <= reached ? 'font-medium text-text' : 'text-muted',
            )}
          >
            {place > 0 && (
              <span
                aria-hidden
                className={classes(
                  'absolute max-md:hidden h-px w-[calc(100%-2rem)] top-3 right-[calc(50%+1rem)]',
                  place <= reached ? 'bg-accent' : 'bg-line-strong',
                )}
              />
            )}
            <span
              className={classes(
                'grid size-6 flex-none place-items-center rounded-full',
                place <= reached ? 'bg-accent text-on-accent' : 'inset-ring inset-ring-line-strong',
              )}
            >
              {place <= reached && <Check size={14} />}
            </span>
            {t(etykietaStatusu(step, rodzaj))}
          </li>
        ))}
      </ol>
      {reached < 0 && (
        <Badge tone="warning" className="self-start">
          {t(etykietaStatusu(status, rodzaj))}
        </Badge>
      )}
    </div>
  )
}

const offeredStatuses: readonly ClaimStatus[] = ['dokumenty', 'ogledziny', 'decyzja', 'odmowa', 'reklamacja']

export function StatusChanges(part: CasePart) {
  const { ctx, sprawa, isEditable, ask, isBlocked, wykonajAkcjeSprawy } = part
  const { t } = useText()
  const { status, rodzaj, tryb } = sprawa
  const change = (key: string, next: ClaimStatus, successText?: string) =>
    wykonajAkcjeSprawy(key, () => zmienStatusSprawy(ctx, sprawa, next), successText)

  async function close() {
    if (await ask(t('szkody.sprawa.pytanieZamknij'))) await change('zamknij', 'zamknieta', t('szkody.sprawa.zamknieto'))
  }

  return (
    <>
      {isEditable && (
        <CaseSection title={t('szkody.sprawa.zmienStatus')}>
          <div className="flex flex-wrap gap-2">
            {offeredStatuses
              .filter((offered) => offered !== status)
              .map((offered) => (
                <Button
                  key={offered}
                  disabled={isBlocked(`st-${offered}`)}
                  onClick={() => change(`st-${offered}`, offered)}
                >
                  {t(etykietaStatusu(offered, rodzaj))}
                </Button>
              ))}
            <Button disabled={isBlocked('zamknij')} onClick={close}>
              {t('szkody.sprawa.zamknij')}
            </Button>
          </div>
          <DayOfStatus {...part} field="dataDecyzji" />
          <DayOfStatus {...part} field="dataReklamacji" />
        </CaseSection>
      )}
      {status === 'reklamacja' && tryb !== 'broker' && (
        <p className="text-sm text-muted">{t('szkody.sprawa.reklamacjaKlienta')}</p>
      )}
    </>
  )
}

const dayLabels: Readonly<Record<CorrectedDay, string>> = {
  dataDecyzji: 'gdpr.pdf.details.dataDecyzji',
  dataReklamacji: 'gdpr.pdf.details.dataReklamacji',
}

/** One click has set it to the day of the click. */
function DayOfStatus({ field, ...part }: CasePart & { field: CorrectedDay }) {
  const { t } = useText()
  const { ctx, sprawa } = part
  if (!sprawa[field]) return null
  return (
    <CaseDay
      {...part}
      name={field}
      label={t(dayLabels[field])}
      hint={t('szkody.sprawa.mylnaData')}
      stored={sprawa[field]}
      action={(day) => poprawDzienSprawy(ctx, sprawa, field, day)}
      successText={t('szkody.zapisano')}
    />
  )
}

interface DeleteProps extends CasePart {
  onDeleted: () => void
}

export function DeleteCase({ ctx, sprawa, isEditable, ask, isBlocked, wykonajAkcjeSprawy, onDeleted }: DeleteProps) {
  const { t } = useText('szkody')
  if (!isEditable) return null

  async function remove() {
    if (!(await ask(t('sprawa.pytanieUsun')))) return
    if (await wykonajAkcjeSprawy('usun', () => usunSprawe(ctx, sprawa))) onDeleted()
  }
  return (
    <Button
      size="sm"
      variant="danger-quiet"
      icon={Trash2}
      className="-ml-2.5 self-start"
      disabled={isBlocked('usun')}
      onClick={remove}
    >
      {t('sprawa.usun')}
    </Button>
  )
}
