/*
 * Sums up the client panels of the given leads in one wide button: how many are active, how many
 * are invited and, with `hasRequests`, how many hold a new request. The counts are worked out from
 * `leads` at each render, and a press anywhere on the strip calls `onOpen`.
 */
import { ChevronRight, MonitorSmartphone } from 'lucide-react'
import type { Lead } from '@/core/records/lead'
import { Badge } from '@/ui/Badge'
import { useText } from '@/ui/useText'

interface Props {
  leads: readonly Lead[]
  /** The inbox that it opens holds the requests of these clients. */
  hasRequests: boolean
  onOpen: () => void
}

export function ClientPanelStrip({ leads, hasRequests, onOpen }: Props) {
  const { t } = useText('panelKlienta')
  // A lead without a panel gives an empty list, which flattens away, so the counters below needn't
  // check for it.
  const panels = leads.flatMap(({ panelKlienta }) => panelKlienta ?? [])
  // A panel in another status is in neither count, yet `requests` still includes it if it has a
  // new request.
  const inStatus = (wanted: string) => panels.filter(({ status }) => status === wanted).length
  const requests = panels.filter(({ nowaProsba }) => nowaProsba).length

  return (
    <button
      type="button"
      className="panel num flex flex-wrap content-center items-center gap-x-3.5 gap-y-1.5 px-4 py-3 text-left text-sm text-soft transition-colors hover:bg-fill"
      onClick={onOpen}
    >
      <b className="flex items-center gap-2 basis-full font-semibold">
        <MonitorSmartphone />
        {t('tytul')}
      </b>
      <span>{t('pulpit.aktywni', { ile: inStatus('aktywny') })}</span>
      <span>{t('pulpit.zaproszeni', { ile: inStatus('zaproszony') })}</span>
      {hasRequests && <Badge tone={requests > 0 ? 'warning' : 'neutral'}>{t('pulpit.nowe', { ile: requests })}</Badge>}
      <span className="link flex items-center gap-1">
        {t('pulpit.otworz')}
        <ChevronRight size={14} />
      </span>
    </button>
  )
}
