/*
 * Shows the stored versions of a client's needs analysis on the lead's card and lets the agent
 * download, mail or hand over a version, or start a new one. The list is read on mount and again
 * when the lead's own summary of the analysis changes. Each action goes through one runner that
 * marks which button is busy, and a successful mail or handover reads the list anew. How a version
 * reached the client is worked out from its entries in VersionFacts.
 */
import { Download, FileCheck, Mail } from 'lucide-react'
import { type ReactNode, useCallback, useEffect, useState } from 'react'
import { type RequestConfirm, isConfirmed } from '@/ui/confirmRequest'
import type { Stored } from '@/core/database/documents'
import { firstAddress } from '@/core/contact/emails'
import type { WersjaApk } from '@/core/needs/needsDocument'
import type { Lead } from '@/core/records/lead'
import { hasMail } from '@/core/settings'
import { translate } from '@/core/texts/text'
import { formatShortDateTime } from '@/core/time/formatDates'
import type { SetToast } from '@/ui/toastMessage'
import { opensUnfolded } from '@/leads/card/opensUnfolded'
import { db } from '@/platform/database'
import { Button } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import { LoadFailed } from '@/ui/LoadFailed'
import { Section } from '@/ui/Section'
import { Skeleton } from '@/ui/Skeleton'
import { useText } from '@/ui/useText'
import { pobierzPdfApk, pobierzWersjeApk, wywolajAnalizaPotrzeb } from '../needsService'

interface Props {
  id?: string
  lead: Lead
  /** What the office's watch says of the client's sale. */
  state?: ReactNode
  /** The same in a word. */
  badge?: ReactNode
  requestConfirm: RequestConfirm
  setAiToast: SetToast
  /**
   * Receives the first version of the list to start from, or null when the list is empty.
   */
  onPrzygotuj: (lead: Lead, version: Stored<WersjaApk> | null) => void
}

type Versions = Stored<WersjaApk>[]

export function NeedsAnalysisCardSection({ id, lead, state, badge, requestConfirm, setAiToast, onPrzygotuj }: Props) {
  const { t } = useText('sek.AnalizaPotrzeb')
  // Null means that no answer has come yet, 'failed' that reading did not succeed; an empty list
  // is an answer of its own.
  const [versions, setVersions] = useState<Versions | 'failed' | null>(null)
  // Holds the action and the version's id, such as "pdf 12", or an empty string at rest. The
  // matching button shows that it is busy, while any value disables the icon buttons of all rows.
  const [busy, setBusy] = useState('')
  // The mail goes out after the version has been stored.
  const { wersja: newestNumber, wyslano, mozeWyslano } = lead.analizaPotrzeb ?? {}
  const fail = (message: string) => setAiToast({ type: 'error', message })
  // Empty while loading and after a failure as well, so the rendering below can use it without
  // asking again.
  const list = Array.isArray(versions) ? versions : []

  // A failure becomes a value instead of a rejection, so whoever awaits this can hand the result
  // straight to setVersions. It is remembered per lead.id, because the effect depends on it and
  // would otherwise run after every render.
  const read = useCallback(
    () =>
      pobierzWersjeApk(db, lead.id).catch((error) => {
        console.warn('[analiza potrzeb] lista', error)
        return 'failed' as const
      }),
    [lead.id],
  )
  useEffect(() => {
    let isCurrent = true
    // An answer that comes after unmounting, or after a newer read has begun, is dropped, so it
    // cannot replace the later list.
    void read().then((found) => isCurrent && setVersions(found))
    return () => {
      isCurrent = false
    }
  }, [read, newestNumber, wyslano, mozeWyslano])

  // Catches what the action throws and reports it as a lost connection, so busy is cleared on that
  // path too. A refusal that the server answers with does not throw, and each action reports it on
  // its own.
  async function run(name: string, action: () => Promise<unknown>) {
    setBusy(name)
    await action().catch(() => fail(t('brakPolaczeniaZSerweremSprobujZa')))
    setBusy('')
  }
  const download = ({ id }: Stored<WersjaApk>) =>
    run(`pdf ${id}`, async () => {
      const error = await pobierzPdfApk(id)
      // Undefined alone means success. An empty string is a failure without words of its own,
      // which is why the test is not for truthiness and the general text steps in.
      if (error !== undefined) fail(error || t('nieUdaloSiePobracPdf'))
    })
  async function send({ id, wersja }: Stored<WersjaApk>) {
    // Asked before run, so nothing is marked busy while the question is open, and a refusal leaves
    // everything untouched. The question names the first address of the lead.
    if (
      !(await isConfirmed(requestConfirm, t('klientProsiOEMailWyslemy', { wersja, email: firstAddress(lead.email) })))
    )
      return
    await run(`mail ${id}`, async () => {
      const { ok, error, adres = '' } = await wywolajAnalizaPotrzeb({ akcja: 'wyslij', id })
      if (!ok) return fail(error || t('nieUdaloSieWyslac'))
      // Names the address that the answer reports, not the one from the question.
      setAiToast({ type: 'success', message: t('wyslanoNa', { adres }) })
      // Read within the action, so the buttons stay disabled until the list shows the new
      // delivery.
      setVersions(await read())
    })
  }

  async function noteHandedOver({ id, wersja }: Stored<WersjaApk>) {
    if (!(await isConfirmed(requestConfirm, t('klientDostalWydruk', { wersja })))) return
    await run(`papier ${id}`, async () => {
      // Goes to the same service as the mail, but with the action that notes a handover on paper.
      const { ok, error } = await wywolajAnalizaPotrzeb({ akcja: 'papier', id })
      if (!ok) return fail(error ?? '')
      setAiToast({ type: 'success', message: t('zapisanoWreczenie') })
      setVersions(await read())
    })
  }

  // The first item of the list is treated as the newest, and only it can be mailed or noted as
  // handed over. The mail button needs a configured mailbox and an address with "@", and it stays
  // after sending; the paper button disappears once a paper entry exists.
  return (
    <Section id={id} title={t('analizaPotrzebIdd')} badge={badge} defaultOpen={opensUnfolded()}>
      <div className="flex flex-col gap-2 text-sm">
        {state}
        {versions === null && <Skeleton lines={1} />}
        {versions === 'failed' && <LoadFailed onRetry={async () => setVersions(await read())} />}
        {versions?.length === 0 && <p className="text-muted">{t('brakAnalizyPotrzebSystemPrzygotujeJa')}</p>}
        {lead.analizaSzkic && <p>{t('szkicZapisanyWKarcieKlienta')}</p>}
        {list.length > 0 && (
          <ul className="divide-y rounded-lg border">
            {list.map((version, index) => (
              <li key={version.id} className="flex items-start gap-1 px-3 py-2">
                <VersionFacts version={version} isNewest={index === 0} />
                <IconButton
                  icon={Download}
                  label={t('pobierzPdf')}
                  busy={busy === `pdf ${version.id}`}
                  disabled={!!busy}
                  onClick={() => void download(version)}
                />
                {index === 0 && hasMail && lead.email?.includes('@') && (
                  <IconButton
                    icon={Mail}
                    label={t('wyslijKlientowiMailem')}
                    busy={busy === `mail ${version.id}`}
                    disabled={!!busy}
                    onClick={() => void send(version)}
                  />
                )}
                {index === 0 && !version.wysylki.some(({ kanal }) => kanal === 'papier') && (
                  <IconButton
                    icon={FileCheck}
                    label={t('wreczonaNaPapierze')}
                    busy={busy === `papier ${version.id}`}
                    disabled={!!busy}
                    onClick={() => void noteHandedOver(version)}
                  />
                )}
              </li>
            ))}
          </ul>
        )}
        <Button block disabled={versions === null} onClick={() => onPrzygotuj(lead, list[0] ?? null)}>
          {t(list.length > 0 ? 'poprawNowaWersja' : 'przygotujAnalizePotrzeb')}
        </Button>
      </div>
    </Section>
  )
}

/**
 * States when a version was approved, how it reached the client and what it recommends. The newest
 * one is set in bold.
 */
function VersionFacts({ version, isNewest }: { version: WersjaApk; isNewest: boolean }) {
  const { t } = useText('sek.AnalizaPotrzeb')
  const { wersja, zatwierdzono, wysylki = [], potwierdzenieKlienta, dane } = version
  // The last mail that is certain. If a certain mail is followed by an uncertain one, the certain
  // one is still the one named.
  const mailed = wysylki.findLast(({ kanal, niepewna }) => kanal === 'email' && !niepewna)
  const onPaper = wysylki.findLast(({ kanal }) => kanal === 'papier')
  const { towarzystwo, produkt } = dane.rekomendacja
  // Besides choosing the text, this condition lets the markup below read the date of the
  // confirmation without another check.
  const hasConfirmed = !!potwierdzenieKlienta?.kiedy

  // The first case that fits wins, so the order matters: a certain mail comes before paper, and
  // both come before the client's confirmation and uncertain attempts.
  function delivery(): string {
    if (mailed) return t('wyslanaMailemNa', { p0: formatShortDateTime(mailed.kiedy), adres: mailed.adres ?? '' })
    // When paper is the chosen way in the document itself, the sentence says so and leaves out the
    // date.
    if (onPaper && dane.przekazanie === 'papier') return t('klientWybralPapierWydruk')
    if (onPaper) return t('wreczonaNaPapierzeKiedy', { p0: formatShortDateTime(onPaper.kiedy) })
    // Nothing is said here because the confirmation has its own line below; otherwise the text
    // would go on to call the version uncertain or not handed over.
    if (hasConfirmed) return ''
    // Reached with entries but neither a certain mail nor paper among them, as after a single mail
    // marked niepewna.
    if (wysylki.length > 0) return translate('sek.apkOpis.niepewna')
    // No entry at all: the advice is to send the mail where a mailbox is set up, and to hand over
    // a printout where it is not.
    return t(hasMail ? 'niePrzekazanaMailNieWyszedlWyslij' : 'bezPocztyWreczWydruk')
  }

  return (
    <div className="min-w-0 flex-1">
      <p className={isNewest ? 'font-semibold' : undefined}>
        {t('wersja')} {wersja} · {formatShortDateTime(zatwierdzono)}
      </p>
      <p className="text-muted">
        {delivery()}
        {produkt && ` ${towarzystwo} ${produkt}.`}
      </p>
      {hasConfirmed && (
        <p className="text-success-text">
          {t('klientPotwierdzilMailem')} {formatShortDateTime(potwierdzenieKlienta.kiedy)}.
        </p>
      )}
    </div>
  )
}
