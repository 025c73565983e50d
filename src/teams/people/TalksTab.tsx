import { flushSync } from 'react-dom'
import { agendaRozmowy1na1 } from '@/reports/team/managerSignals'
import { db } from '@/platform/database'
import { useText } from '@/ui/useText'
import type { PeopleTabProps } from './peopleTabProps'
import { nextTalk } from './nextTalk'
import { PochwalyAgenta } from './PochwalyAgenta'
import { PodsumowanieAgenta } from './PodsumowanieAgenta'
import { RozmowyAgenta } from './RozmowyAgenta'
import { TalkHistory } from './TalkHistory'
import {
  doRozmowy,
  odpowiedz,
  pointsFromSummary,
  pointsThatWait,
  pointsToEdit,
  replyToEdit,
  type TalkContent,
  wyslijPochwale,
  zapiszRozmowe,
} from './teamRecords'
import { toldByToast } from './toldByToast'

/** The person's talks with his manager, beside what he wrote about his last week. */
export function TalksTab({ w, razem, sygnaly, agent, me, records, drafts, change }: PeopleTabProps) {
  const { t } = useText('sek.PanelLudzie')
  const ofAgent = ({ agentUid }: { agentUid: string }) => agentUid === agent.agentUid
  const talks = records.rozmowy.filter(ofAgent)
  const planned = nextTalk(talks)
  const summaries = records.podsumowania.filter(ofAgent).sort((one, other) => other.tydzien.localeCompare(one.tydzien))
  const summary = summaries.find(({ id }) => id === drafts.odpowiedz?.id) ?? summaries[0]

  const replyDraft = { id: summary?.id, opened: drafts.odpowiedz?.opened ?? replyToEdit(summary) }

  async function putOnAgenda(isWanted: boolean) {
    const done = t(isWanted ? 'dodanoDoRozmowy' : 'zdjetoZRozmowy')
    const isSaved = await toldByToast(doRozmowy(db, summary, isWanted, planned), done)
    if (!isSaved || !isWanted) return
    // The agenda that is being written would otherwise be saved without them, also by a key that comes before they show.
    flushSync(() =>
      change(({ rozmowa }) => {
        if (!rozmowa) return {}
        const points = pointsToEdit(pointsFromSummary(summary, rozmowa.edited.agenda))
        const withPoints = (talk: TalkContent) => ({ ...talk, agenda: [...talk.agenda, ...points] })
        const opened = planned && rozmowa.id === planned.id ? withPoints(rozmowa.opened) : rozmowa.opened
        return { rozmowa: { ...rozmowa, opened, edited: withPoints(rozmowa.edited) } }
      }),
    )
  }

  return (
    <>
      <PodsumowanieAgenta
        podsumowanie={summary}
        draft={drafts.odpowiedz?.edited.tekst ?? null}
        setDraft={(tekst) => change({ odpowiedz: tekst === null ? null : { ...replyDraft, edited: { tekst } } })}
        onReply={(tekst) =>
          toldByToast(odpowiedz(db, summary.id, { ...replyDraft, edited: { tekst } }, me.uid), t('odpowiedzWyslana'))
        }
        onForTalk={(isWanted) => void putOnAgenda(isWanted)}
      />
      <RozmowyAgenta
        planned={planned}
        agenda={[
          ...pointsThatWait(summaries, talks),
          ...agendaRozmowy1na1({ w, sygnaly, podsumowanie: summary?.doRozmowy ? null : summary, razem }),
        ]}
        draft={drafts.rozmowa}
        setDraft={(rozmowa) => change({ rozmowa })}
        onSave={(talk) => toldByToast(zapiszRozmowe(db, agent, talk, me.uid), t('rozmowaZapisana'))}
      />
      {agent.agentUid !== me.uid && (
        <PochwalyAgenta
          draft={drafts.pochwala}
          setDraft={(pochwala) => change({ pochwala })}
          onSend={(text) => toldByToast(wyslijPochwale(db, agent, text, me), t('pochwalaWyslana'))}
        />
      )}
      <TalkHistory talks={talks.filter((talk) => talk !== planned)} />
    </>
  )
}
