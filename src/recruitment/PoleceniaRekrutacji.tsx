/*
 * Shows the referrals of an office as four figures and a list of the referred candidates, newest
 * referral first. The figures come from podsumowaniePolecen, which needs the team as well as the
 * candidates, while the list is filtered and sorted here. Clicking a row hands the candidate's id
 * to onOpen and changes nothing else.
 */
import { Handshake } from 'lucide-react'
import type { Stored } from '@/core/database/documents'
import { shortMoney } from '@/core/amounts/formatAmounts'
import type { Kandydat } from '@/core/records/recruitment'
import { nazwaEtapu, stageOf } from '@/core/recruitment/stages'
import { Badge } from '@/ui/Badge'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { ListRow } from '@/ui/ListRow'
import { StatGroup } from '@/ui/StatGroup'
import { StatTile } from '@/ui/StatTile'
import { useText } from '@/ui/useText'
import { podsumowaniePolecen } from './candidateSummaries'
import type { TeamMember } from './teamMember'

interface Props {
  candidates: readonly Stored<Kandydat>[]
  team: readonly TeamMember[]
  onOpen: (candidateId: string) => void
}

/** Whom the people of the office have recommended, and what they are owed for it. */
export function PoleceniaRekrutacji({ candidates, team, onOpen }: Props) {
  const { t } = useText('sek.PanelRekrutacja')
  const { polecen, przyjetychZPolecen, zostalo, zostaloZPolecen, premiaDoWyplaty } = podsumowaniePolecen(
    candidates,
    team,
  )
  // Only referrals tied to a uid are listed; a name alone is not enough. Those without a date
  // compare as empty text and come last.
  const referred = candidates
    .filter(({ polecenie }) => polecenie?.uid)
    .toSorted((a, b) => (b.polecenie?.kiedy ?? '').localeCompare(a.polecenie?.kiedy ?? ''))

  // The third tile reads as a share, such as 1 of 1, and falls back to a plain 0 when nobody has
  // stayed, which avoids "0 of 0".
  return (
    <div className="flex flex-col gap-3">
      <StatGroup>
        <StatTile label={t('polecenia')} value={polecen} />
        <StatTile label={t('przyjeciZPolecen')} value={przyjetychZPolecen} />
        <StatTile
          label={t('zostaliWBiurze')}
          value={zostalo > 0 ? t('z', { a: zostaloZPolecen, b: zostalo }) : 0}
          note={t('tyluZAgentowKtorzyZostaliPrzyszlo')}
        />
        <StatTile label={t('premieDoWyplaty')} value={shortMoney(premiaDoWyplaty)} />
      </StatGroup>
      <Card flush>
        {referred.length === 0 && (
          <EmptyState icon={Handshake} title={t('brakPolecen')} text={t('wKarcieKandydataWSekcjiPolecenie')} />
        )}
        {referred.map((candidate) => {
          // The filter above does not narrow the type, hence the optional access to polecenie
          // below. A bonus that is missing, empty or the number zero reads as no bonus, and then
          // its paid or unpaid state is not shown.
          const { id, imie, nazwisko, polecenie } = candidate
          const stage = stageOf(candidate)
          return (
            <ListRow
              key={id}
              title={`${imie} ${nazwisko}`}
              text={t('polecilA', { a: polecenie?.nazwa })}
              onClick={() => onOpen(id)}
            >
              <Badge tone={stage.tone}>{nazwaEtapu(stage)}</Badge>
              <span className="num text-sm">
                {polecenie?.premia
                  ? `${shortMoney(polecenie.premia)} · ${t(polecenie.wyplacona ? 'wyplacona' : 'niewyplacona')}`
                  : t('bezPremii')}
              </span>
            </ListRow>
          )
        })}
      </Card>
    </div>
  )
}
