import {
  BriefcaseBusiness,
  FileSpreadsheet,
  FlaskConical,
  Globe,
  Handshake,
  type LucideIcon,
  PenLine,
  Store,
  Tag,
  ThumbsUp,
} from 'lucide-react'
import { etykietaZrodla } from '@/core/leads/leadVocabulary'
import { Badge } from '@/ui/Badge'
import type { Tone } from '@/ui/tones'
import { useText } from '@/ui/useText'

interface SourceKind {
  pattern: RegExp
  icon: LucideIcon
  tone: Tone
  /** A name that is the same in every language… */
  name?: string
  /** …or the key of one that is not. */
  labelKey?: string
}

/** A source is free text; the first pattern that fits its lower-case form decides. */
const sourceKinds: SourceKind[] = [
  { pattern: /^demo$/, icon: FlaskConical, tone: 'warning', name: 'DEMO' },
  { pattern: /facebook|fb/, icon: ThumbsUp, tone: 'info', name: 'Facebook' },
  { pattern: /linkedin/, icon: BriefcaseBusiness, tone: 'info', name: 'LinkedIn' },
  { pattern: /www|strona|^formularz$/, icon: Globe, tone: 'success', name: 'WWW' },
  { pattern: /import|excel/, icon: FileSpreadsheet, tone: 'teal', name: 'Import' },
  { pattern: /polecenie|rekomendacja|^klient$/, icon: Handshake, tone: 'accent', labelKey: 'source.referral' },
  { pattern: /gie[łl]da/, icon: Store, tone: 'accent', labelKey: 'source.marketplace' },
  { pattern: /ręczn|^(?:recznie|manual)?$/, icon: PenLine, tone: 'neutral', labelKey: 'source.manual' },
]

interface Props {
  source?: string | null
  /** The name alone, for a column of the list. */
  plain?: boolean
}

export function LeadSourceBadge({ source, plain }: Props) {
  const { t } = useText()
  const text = source?.trim() ?? ''
  const kind = sourceKinds.find(({ pattern }) => pattern.test(text.toLowerCase()))
  const name = kind?.labelKey ? t(kind.labelKey) : (kind?.name ?? etykietaZrodla(text))
  if (plain) return <span className="caption max-w-21 truncate">{name}</span>

  return (
    <Badge tone={kind?.tone ?? 'outline'} icon={kind?.icon ?? Tag} className="uppercase">
      {name}
    </Badge>
  )
}
