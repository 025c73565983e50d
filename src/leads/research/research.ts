import { leadPath } from '@/core/database/paths'
import { ageFromBirthdate } from '@/core/time/readTimes'
import type { Lead, OsintReport } from '@/core/records/lead'
import { currentLanguage, section, translate, withColon } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { nowIso } from '@/core/time/today'
import { callFunction } from '@/platform/callFunction'
import { db, updateDocument } from '@/platform/database'

interface Deps {
  user: { name?: string; email: string }
  setIsTestOsintModalOpen(isOpen: boolean): void
  setIsTestOsintLoading(isLoading: boolean): void
  setTestOsintResult(text: string): void
  setAiToast: SetToast
}

interface Findings {
  report: string
  score: number
  reliability: string
}

const text = section('sek.wywiadKlienta')

/** The window belongs to the newest search: a slow one must not show its client's report as another's. */
let newestRun = 0

/** Searches the web for a client. The search goes on, and its report is stored, also when the window is closed. */
export async function handleRunAgentOsint(deps: Deps, lead: Lead): Promise<void> {
  const hasAnchor = lead.email || lead.phone || lead.nip || lead.companyName
  if (!hasAnchor || lead.isMaskedByRodo)
    return deps.setAiToast({ type: 'error', message: text('brakPunktuZaczepienia') })

  const run = ++newestRun
  deps.setTestOsintResult('')
  deps.setIsTestOsintLoading(true)
  deps.setIsTestOsintModalOpen(true)
  const shown = await investigate(deps, lead).catch((error: unknown) => {
    console.error('OSINT Agent Error:', error)
    return text('bladPolaczenia')
  })
  if (run !== newestRun) return
  deps.setTestOsintResult(shown)
  deps.setIsTestOsintLoading(false)
}

/** Gives the report, or the reason why there is none. */
async function investigate({ user, setAiToast }: Deps, lead: Lead): Promise<string> {
  const { ok, answer } = await callFunction<Findings>('detektywKelvoAgent', knownAbout(lead))
  if (!ok) return answer.error ?? text('bladPolaczenia')
  const { report, score = null, reliability = '' } = answer
  if (!report) return text('zaMaloDanych')

  const author = user.name || user.email
  const osintReport: OsintReport = { date: nowIso(), author, content: report, score, reliability, engine: 'agent' }
  await updateDocument(db, leadPath(lead.id), { osintReport }).then(
    () => setAiToast({ type: 'success', message: text('gotowy', { reliability, score: score ?? '' }) }),
    (error: unknown) => {
      console.error('[OSINT AGENT] Nie zapisano wyniku w karcie:', error)
      setAiToast({ type: 'warning', message: text('nieZapisano') })
    },
  )
  return [reliabilityText(osintReport), report].filter(Boolean).join('\n\n')
}

/** How sure the report is that it speaks of this client. */
export function reliabilityText({ reliability, score }: Pick<OsintReport, 'reliability' | 'score'>): string {
  const marks = [reliability, typeof score === 'number' && `${score}/100`].filter(Boolean)
  return marks.length > 0 ? `${withColon(translate('research.reliability'))} ${marks.join(', ')}` : ''
}

function knownAbout(lead: Lead) {
  const { id: leadId, name = '', email = '', phone = '', nip = '', profession = '' } = lead
  const region = lead.region || lead.voivodeship || ''
  const clientAge = ageFromBirthdate(lead.birthdate) ?? ''
  const likelyCity = lead.address || region
  return { leadId, name, email, phone, nip, profession, region, likelyCity, clientAge, language: currentLanguage() }
}
