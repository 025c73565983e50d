/*
 * Downloads a full backup and restores what is missing from one. A chosen file is first read and
 * compared with the server, then the missing records are counted by kind, and `write` sends them
 * only after a confirmation. `share` is the progress in percent for both the comparison and the
 * writing, and while it is not null the file button is disabled. `state` names the section being
 * read during a download.
 */
import { Download, Upload } from 'lucide-react'
import { useState } from 'react'
import { candidatesCollection, claimsCollection, mailQueueCollection, referralsCollection } from '@/core/database/paths'
import { translate, withColon } from '@/core/texts/text'
import { errorMessage } from '@/core/texts/userError'
import { setAiToast } from '@/ui/aiToast'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { FileButton } from '@/ui/FileButton'
import { Progress } from '@/ui/Progress'
import { useText } from '@/ui/useText'
import { withToast } from '../adminCall'
import { type Comparison, compareBackup, onGlobalBackup, readBackup, restoreMissing, sectionNames } from '../backup'
import type { ConsoleProps } from './consoleProps'

const kindNames: Record<string, string> = {
  leads: 'lead.clients',
  users: 'sek.SuperAdminDashboard.konta',
  organizations: 'sek.SuperAdminDashboard.biura',
  messages: 'sek.SuperAdminDashboard.wiadomosci',
  globalEvents: 'nav.calendar',
  personalNotes: 'notes.title',
  [claimsCollection]: 'gdpr.pdf.sections.claims',
  [candidatesCollection]: 'sek.SuperAdminDashboard.kandydaci',
  [referralsCollection]: 'polecajacy.polecenia',
  market_listings: 'sek.SuperAdminDashboard.gielda',
  [mailQueueCollection]: 'sek.PanelZespolu.emaile',
}

/** Such as "Klienci: 2 · Pozostałe: 5". */
function kindsOf(returning: Record<string, number>): string {
  // Summed by name and not by section, so sections without an entry in `kindNames` share one: two
  // of them with 2 and 3 records give a single 5.
  const counts = new Map<string, number>()
  for (const [section, count] of Object.entries(returning)) {
    const name = kindNames[section] ?? 'notes.sectionOthers'
    counts.set(name, (counts.get(name) ?? 0) + count)
  }
  return [...counts].map(([name, count]) => `${withColon(translate(name))} ${count}`).join(' · ')
}

export function BackupSection({ requestConfirm }: Pick<ConsoleProps, 'requestConfirm'>) {
  const { t } = useText('sek.SuperAdminDashboard')
  const [state, setState] = useState('')
  const [share, setShare] = useState<number | null>(null)

  // `withToast` turns a failure into a message instead of throwing, so the line of progress is
  // cleared either way.
  async function download() {
    await withToast(() => onGlobalBackup((section) => setState(t('czytam', { section }))), t('kopiaPobrana'))
    setState('')
  }

  // Called after a part is done, so `all` is at least 1; 3 parts of 8 give 37.5.
  const showShare = (done: number, all: number) => setShare((100 * done) / all)

  async function restore([file]: readonly File[]) {
    if (!file) return
    setShare(0)
    try {
      // The server's section names are needed before the file can be checked, and a malformed file
      // throws before any comparison begins. The comparison itself only counts.
      const found = await compareBackup(readBackup(await file.text(), await sectionNames()), showShare)
      const { parts, returning, stored } = found
      if (parts.length === 0) setAiToast({ type: 'info', message: t('nicNieBrakuje', { jest: stored }) })
      else requestConfirm(t('przywrocPytanie', { co: kindsOf(returning), jest: stored }), () => write(found), 'danger')
    } catch (error) {
      setAiToast({ type: 'error', message: errorMessage(error) })
    }
    // Runs as soon as the question is put, without waiting for the answer; `write` sets the
    // progress anew.
    setShare(null)
  }

  async function write(found: Comparison) {
    setShare(0)
    await withToast(() => restoreMissing(found, showShare), t('przywroconoKopie'))
    setShare(null)
  }

  return (
    <>
      <Card title={t('kopia')} text={t('kopiaOpis')}>
        <Button icon={Download} onClick={download}>
          {t('pobierzKopie')}
        </Button>
        {state && <p className="caption mt-2">{state}</p>}
      </Card>
      <Card title={t('przywracanie')} text={t('przywracanieOpis')}>
        <FileButton icon={Upload} accept="application/json,.json" disabled={share !== null} onFiles={restore}>
          {t('wybierzPlikKopii')}
        </FileButton>
        {share !== null && <Progress className="mt-3" value={share} label={t('przywracam')} />}
      </Card>
    </>
  )
}
