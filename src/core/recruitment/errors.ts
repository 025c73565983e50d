import { type Translate, translate } from '../texts/text'

/** Why the server refuses something in recruitment, by the code in its answer. */
export const bledyRekrutacji: Record<string, string> = {
  brak_logo: 'sek.PanelRekrutacja.najpierwWgrajLogoBiura',
  plik_za_duzy: 'sek.PanelRekrutacja.plikJestZaDuzyNajwyzej4',
  typ_niedozwolony: 'sek.PanelRekrutacja.dozwoloneSaPlikiPdfDocxJpg',
  zip_nie_docx: 'sek.PanelRekrutacja.dozwoloneSaPlikiPdfDocxJpg',
  pdf_aktywna_tresc: 'sek.PanelRekrutacja.tenPdfZawieraAktywneElementySkrypty',
  docx_makra: 'sek.PanelRekrutacja.tenDokumentWordMaMakraAlbo',
  plik_uszkodzony: 'sek.PanelRekrutacja.nieUdaloSieOdczytacPliku',
  komplet_plikow: 'sek.PanelRekrutacja.tenKandydatMaJuzKompletDokumentow',
  logo_typ: 'sek.PanelRekrutacja.logoMusiBycObrazkiemPngAlbo',
  limit: 'sek.PanelRekrutacja.biuroWykonaloDzisZaDuzoTakich',
  brak_emaila: 'sek.PanelRekrutacja.kandydatNieMaPoprawnegoAdresuE',
  juz_wyslane: 'sek.PanelRekrutacja.potwierdzenieZostaloJuzWyslane',
  brak_oferty: 'sek.PanelRekrutacja.najpierwUtworzOferteZNiejBierzemy',
  nie_znaleziono: 'sek.PanelRekrutacja.nieZnalezionoOferty',
  brak_uprawnien: 'sek.PanelRekrutacja.brakUprawnienTeOperacjeMozeWykonac',
  nie_przyjety: 'sek.PanelRekrutacja.kontoMoznaZalozycDopieroPrzyjetemuKandyd',
  email_zajety: 'sek.PanelRekrutacja.tenEMailMaJuzKonto',
  brak_terminu: 'sek.PanelRekrutacja.wpiszTerminSzablonGoUzywa',
  juz_odrzucony: 'sek.PanelRekrutacja.tenKandydatJestJuzOdrzucony',
  juz_zgloszony: 'sek.agenciStruktury.bladJuzZgloszony',
  tylko_dyrektor: 'sek.agenciStruktury.bladTylkoDyrektor',
  przerwano: 'server.mailMayHaveLeft',
  konto_wylaczone: 'sek.PanelRekrutacja.kontoJestWylaczone',
  konto_zmienione: 'sek.PanelRekrutacja.kontoTejOsobyZmieniloSieInny',
}

/** The sentence for a code; empty for one that the table does not know. */
export function recruitmentError(code: unknown, t: Translate = translate): string {
  return typeof code === 'string' && Object.hasOwn(bledyRekrutacji, code) ? t(bledyRekrutacji[code]) : ''
}
