/*
 * Lists a candidate's files, downloads one on a click and uploads new ones under a chosen kind. An
 * upload is prepared in the browser, sent through the recruitment call and reported by a toast or
 * through onFault. The name of the file being sent is shared state: it shows the progress line and
 * blocks another upload until it is cleared. The list itself comes from the candidate prop, so a
 * new file appears only once the parent passes a newer record.
 */
import { Download, FileText, FolderOpen } from 'lucide-react'
import { useState } from 'react'
import type { Stored } from '@/core/database/documents'
import type { Kandydat, PlikKandydata, RodzajPlikuKandydata } from '@/core/records/recruitment'
import { mostCandidateFiles } from '@/core/recruitment/limits'
import { callRoute } from '@/platform/callFunction'
import { przygotujPlikDoWyslania } from '@/platform/images'
import { saveFile } from '@/platform/saveFile'
import { setAiToast } from '@/ui/aiToast'
import { FileButton } from '@/ui/FileButton'
import { Select } from '@/ui/Select'
import { Spinner } from '@/ui/Spinner'
import { useText } from '@/ui/useText'
import { acceptedCandidateFiles } from '../acceptedFiles'
import { askRecruitment, fileErrorText } from '../recruitmentCalls'
import { CardPart } from './CardPart'

interface Props {
  candidate: Stored<Kandydat>
  onFault: (sentence: string) => void
}

export function CandidateDocuments({ candidate: { id, pliki = [] }, onFault }: Props) {
  const { t } = useText('sek.PanelRekrutacja')
  const [kind, setKind] = useState<RodzajPlikuKandydata>('cv')
  // Doubles as the busy flag: any non-empty name means that an upload is under way.
  const [sentName, setSentName] = useState('')
  // The short label goes on the file tiles. It is empty for 'inny', so such a tile falls back to
  // the file's typ.
  const kinds: { value: RodzajPlikuKandydata; label: string; short: string }[] = [
    { value: 'cv', label: t('cv'), short: t('cv') },
    { value: 'list', label: t('list'), short: t('plikList') },
    { value: 'certyfikat', label: t('certyfikat'), short: t('plikCertyfikat') },
    { value: 'inny', label: t('inny'), short: '' },
  ]

  // Takes the first file only, should more be handed over.
  async function wyslijDokument([file]: File[]) {
    onFault('')
    // The fallback name matters: a nameless file would leave the flag empty, with no progress line
    // and the button still enabled.
    setSentName(file.name || t('plik'))
    const failed = t('nieUdaloSieDodacDokumentu')
    // A refusal comes back as fault, while a failed preparation throws. The two are reported
    // apart, and finally frees the button in both cases, even after the early return.
    try {
      // The kind is the one chosen when the upload began; changing the selection meanwhile does
      // not alter this request or its message.
      const plik = { ...(await przygotujPlikDoWyslania(file)), rodzaj: kind }
      const { fault } = await askRecruitment({ akcja: 'plik', kandydatId: id, plik }, failed)
      if (fault) return onFault(fault)
      const message = t(kind === 'cv' ? 'cvDodaneFaktyZCvPojawia' : 'dokumentDodany')
      setAiToast({ type: 'success', message })
    } catch (error) {
      console.warn('[Kandydat] dokument:', error)
      onFault(fileErrorText(error, failed))
    } finally {
      setSentName('')
    }
  }

  // The server is told the file's position, not its id, so the list has to be drawn in the stored
  // order. Sorting or filtering it before the map would fetch a different file.
  async function pobierzDokument({ nazwa }: PlikKandydata, place: number) {
    onFault('')
    try {
      // Counted from zero: the third tile asks for i=2.
      const query = { k: id, i: String(place) }
      const { ok, response } = await callRoute('/api/rekrutacja/plik', {}, { method: 'GET', query })
      // A refused request and a thrown error end in the same sentence; only the latter is logged.
      if (!ok) return onFault(t('nieUdaloSiePobracPliku'))
      saveFile(nazwa || 'plik', await response.blob())
    } catch (error) {
      console.warn('[Kandydat] pobieranie:', error)
      onFault(t('nieUdaloSiePobracPliku'))
    }
  }

  // Adding is blocked during an upload and once the list reaches mostCandidateFiles. The hint
  // about missing documents also waits for the upload to end, so it never stands beside the
  // progress line.
  return (
    <CardPart
      icon={FolderOpen}
      title={t('dokumenty')}
      actions={
        <>
          <Select
            size="md"
            className="w-48"
            label={t('rodzajDokumentu')}
            options={kinds}
            value={kind}
            onChange={setKind}
          />
          <FileButton
            sends
            accept={acceptedCandidateFiles}
            disabled={sentName !== '' || pliki.length >= mostCandidateFiles}
            onFiles={wyslijDokument}
          >
            {t('dodajDokument')}
          </FileButton>
        </>
      }
    >
      {sentName && (
        <p role="status" className="flex items-center gap-2 text-sm text-muted">
          <Spinner />
          {t('wysylam', {
            a: sentName,
            b: kind === 'cv' ? t('iCzytamCv') : '…',
          })}
        </p>
      )}
      {pliki.length === 0 && !sentName && <p className="text-sm text-muted">{t('brakDokumentowMaszCvTejOsoby')}</p>}
      {pliki.length > 0 && (
        <>
          <ul className="grid grid-cols-3 gap-2 max-md:grid-cols-2">
            {pliki.map((file, place) => (
              <li key={file.id}>
                <button
                  type="button"
                  title={file.nazwa}
                  onClick={() => void pobierzDokument(file, place)}
                  className="flex w-full items-center gap-2 rounded-lg border p-2 text-left hover:bg-fill"
                >
                  <FileText size={20} className="flex-none text-muted" />
                  <span className="min-w-0 flex-1">
                    <span className="block truncate text-sm font-medium">{file.nazwa}</span>
                    <span className="flex items-center gap-1 caption">
                      {kinds.find(({ value }) => value === file.rodzaj)?.short || file.typ}
                      <Download size={12} />
                    </span>
                  </span>
                </button>
              </li>
            ))}
          </ul>
          <p className="caption">{t('kazdePobranieZapisujeSieNaOsi')}</p>
        </>
      )}
    </CardPart>
  )
}
