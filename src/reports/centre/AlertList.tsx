/*
 * Lists the agents' alerts in a card, one row for each, with a badge whose colour and wording both
 * follow from the alert's type.
 */
import { Badge } from '@/ui/Badge'
import { Card } from '@/ui/Card'
import { ListRow } from '@/ui/ListRow'
import { useText } from '@/ui/useText'
import type { AgentAlert } from './reportFigures'

/**
 * The keys carry their namespace because useText is called without one below. As a Record over the
 * alert types, the map stops compiling when a type is added without a text.
 */
const typeKeys: Record<AgentAlert['type'], string> = {
  danger: 'raporty.typeDanger',
  warning: 'raporty.typeWarning',
  success: 'raporty.typeSuccess',
  info: 'raporty.typeInfo',
}

/** What stands out among the agents. */
export function AlertList({ title, alerts }: { title: string; alerts: readonly AgentAlert[] }) {
  const { t } = useText()
  // With no alerts the whole card goes, heading included. The return stands after useText because
  // hooks must run in the same order on every render.
  if (alerts.length === 0) return null
  return (
    <Card flush title={title} count={alerts.length}>
      <div className="border-t">
        {alerts.map(({ email, name, type, msg }) => (
          <ListRow key={`${email} ${msg}`}>
            <p className="min-w-0 flex-1 text-sm wrap-anywhere">
              <b className="font-semibold">{name}</b>: {msg}
            </p>
            <Badge tone={type}>{t(typeKeys[type])}</Badge>
          </ListRow>
        ))}
      </div>
    </Card>
  )
}
