import { Navigation } from 'lucide-react'
import { numberFormat } from '@/core/texts/intlFormats'
import { hasGeocoder } from '@/core/settings'
import { intlLocale } from '@/core/texts/text'
import { renderSafe } from '@/core/texts/textTools'
import { openMapDirections } from '@/platform/systemLinks'
import { ChipGroup } from '@/ui/ChipGroup'
import { IconButton } from '@/ui/IconButton'
import { useNow } from '@/ui/useNow'
import { useText } from '@/ui/useText'
import { findNearbyLeads, needsGeocodeRetry } from './findNearbyLeads'
import type { CardProps } from './cardProps'

const oneDecimal = numberFormat({ minimumFractionDigits: 1, maximumFractionDigits: 1 })
const radii = [10, 20, 50].map((km) => ({ value: km, label: `${km} km` }))

export function NearbyClients({ lead, viewer, memory, actions }: CardProps) {
  const { t } = useText()
  const now = useNow(60_000)
  const radius = memory.nearbyRadiusKm
  const nearby = findNearbyLeads(lead, viewer.leads, radius)

  function whyNobody() {
    if (lead.lat != null && lead.lng != null) return t('leadCard.nearbyEmpty', { radius })
    if (!hasGeocoder) return t('leadCard.nearbyUnavailable')
    return needsGeocodeRetry(lead, now) ? t('leadCard.nearbyUnknownAddress') : t('leadCard.nearbyPending')
  }

  return (
    <div className="col-span-full my-1 flex animate-appear flex-col gap-2 rounded-lg bg-fill p-2.5">
      <ChipGroup label={t('leadCard.nearbyTitle')} options={radii} value={radius} onChange={memory.setNearbyRadiusKm} />
      {nearby.length === 0 && <p className="caption">{whyNobody()}</p>}
      <ul className="empty:hidden">
        {nearby.map(({ lead: other, distanceKm }) => (
          <li key={other.id} className="flex min-h-7 items-center gap-2">
            <button
              type="button"
              className="link block min-w-0 truncate text-sm"
              onClick={() => actions.navigateToLead(other.id)}
            >
              {renderSafe(other.name)}
            </button>
            <span className="caption num ml-auto flex-none">{oneDecimal(intlLocale()).format(distanceKm)} km</span>
            {!other.isMaskedByRodo && (
              <IconButton
                size="sm"
                label={t('app.navMapTitle')}
                icon={Navigation}
                onClick={() => openMapDirections(other.address)}
              />
            )}
          </li>
        ))}
      </ul>
    </div>
  )
}
