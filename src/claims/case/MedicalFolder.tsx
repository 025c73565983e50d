import { Download, HeartPulse, Trash2 } from 'lucide-react'
import { dokumentyRodzaju, isMedicalDocumentKind } from '@/core/claims/claimKinds'
import type { Stored } from '@/core/database/documents'
import { fileLimits } from '@/core/limits/fileRules'
import type { DokumentMedyczny } from '@/core/records/claim'
import { translate } from '@/core/texts/text'
import { IconButton } from '@/ui/IconButton'
import { useText } from '@/ui/useText'
import { pobierzDokumentMedyczny, usunDokumentMedyczny, wgrajDokumentMedyczny } from '../caseFiles'
import type { CasePart } from './casePart'
import { CaseSection } from './CaseSection'
import { AddFile, FileRow } from './DocumentFolder'

export function MedicalFolder(part: CasePart) {
  const { t } = useText('szkody')
  const { ctx, sprawa, medyczna, isEditable, seesHealth, ask, wykonajAkcjeSprawy } = part
  if (!seesHealth || !medyczna || (!isEditable && medyczna.dokumenty.length === 0)) return null
  const kinds = dokumentyRodzaju(sprawa.rodzaj).filter((kind) => isMedicalDocumentKind(kind) || kind === 'inne')

  async function remove(document: Stored<DokumentMedyczny>) {
    if (await ask(translate('sek.plikiKlienta.usunPlik', { nazwa: document.nazwa })))
      await wykonajAkcjeSprawy('usunMed', () => usunDokumentMedyczny(sprawa, document))
  }

  return (
    <CaseSection icon={HeartPulse} title={t('teczka.medyczna')}>
      <ul className="flex flex-col divide-y empty:hidden">
        {medyczna.dokumenty.map((document) => (
          <FileRow key={document.id} name={document.nazwa} kind={document.rodzaj}>
            <IconButton
              label={t('otworz')}
              icon={Download}
              onClick={() => wykonajAkcjeSprawy('pobierz', () => pobierzDokumentMedyczny(sprawa, document))}
            />
            {isEditable && (
              <IconButton label={t('usun')} icon={Trash2} variant="danger-quiet" onClick={() => remove(document)} />
            )}
          </FileRow>
        ))}
      </ul>
      {isEditable && (
        <AddFile
          primary
          kinds={kinds}
          usualKind="wypis"
          accept={fileLimits.medicalFile.types.join()}
          onFile={(file, kind) => wykonajAkcjeSprawy('med', () => wgrajDokumentMedyczny(ctx, sprawa, file, kind))}
        >
          {t('teczka.dodajMedyczny')}
        </AddFile>
      )}
    </CaseSection>
  )
}
