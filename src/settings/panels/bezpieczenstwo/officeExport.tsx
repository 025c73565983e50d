/*
 * Lets whoever runs an office order an archive of its data and download it. A press on the button
 * calls a server function; its answer goes into state, and the success banner with the counts and
 * the download link is drawn from it. Failures end in a toast instead.
 */
import { Download, FileArchive } from 'lucide-react'
import { useState } from 'react'
import { czyOchronaDanych } from '@/core/leads/maskLead'
import { httpLink } from '@/core/texts/links'
import { callFunction } from '@/platform/callFunction'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { LinkButton } from '@/ui/LinkButton'
import { useText } from '@/ui/useText'
import { runsOffice, type SettingsPanel, type SettingsProps } from '../../settingsPanel'

interface Archive {
  url: string
  klienci: number
  pliki: number
  kb: number
}

function OfficeExport({ orgData, setAiToast }: SettingsProps) {
  const { t } = useText('sek.SettingsView')
  // Null means there is nothing to download, which hides the banner.
  const [archive, setArchive] = useState<Partial<Archive> | null>(null)

  // The previous archive is cleared first, so an old link doesn't stand beside a new attempt. A
  // rejected call becomes null, and an answer without a url counts as failed too. The toast names
  // the server's error if there is one, otherwise the connection message.
  async function prepare() {
    setArchive(null)
    const result = await callFunction<Archive>('gdprExportOrganization').catch(() => null)
    if (result?.answer.url) return setArchive(result.answer)
    const blad = result?.answer.error ?? t('brakPolaczeniaZSerweremSprobujPonownie')
    setAiToast({ type: 'error', message: t('nieUdaloSiePrzygotowacEksportu', { blad }) })
  }

  return (
    <Card icon={FileArchive} title={t('eksportDanychBiura')} text={t('eksportDanychBiuraOpis')}>
      {czyOchronaDanych(orgData) && <p className="mb-3 text-sm text-soft">{t('eksportZOchrona')}</p>}
      <Button onClick={prepare}>{t('przygotujEksport')}</Button>
      {archive && (
        <Banner
          tone="success"
          className="mt-3"
          title={t('eksportGotowy')}
          action={
            <LinkButton size="sm" icon={Download} href={httpLink(archive.url)} download>
              {t('pobierzZip')}
            </LinkButton>
          }
        >
          {t('eksportZawiera', { klienci: archive.klienci, pliki: archive.pliki, kb: archive.kb })}
        </Banner>
      )}
    </Card>
  )
}

export default { order: 110, when: runsOffice, Panel: OfficeExport } satisfies SettingsPanel
