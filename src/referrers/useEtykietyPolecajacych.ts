import type { TrybDyktowania } from '@/core/ai/dictatedText'
import type { Tone } from '@/ui/tones'
import { useText } from '@/ui/useText'

type Label = readonly [labelKey: string, tone?: Tone]
type Labels = Readonly<Record<string, Label | undefined>>

const statusyPolecajacego: Labels = {
  aktywny: ['polecajacy.status_aktywny', 'success'],
  zaproszony: ['polecajacy.status_zaproszony', 'info'],
  wstrzymany: ['polecajacy.status_wstrzymany', 'warning'],
  zakonczony: ['polecajacy.status_zakonczony', 'neutral'],
}

const etapy: Labels = {
  przyjete: ['polecajacy.etap_przyjete', 'neutral'],
  w_kontakcie: ['polecajacy.etap_w_kontakcie', 'info'],
  spotkanie: ['polecajacy.etap_spotkanie', 'accent'],
  sprzedane: ['polecajacy.etap_sprzedane', 'success'],
  nie_doszlo: ['polecajacy.etap_nie_doszlo', 'danger'],
}

const statusyNaliczen: Labels = {
  do_zatwierdzenia: ['polecajacy.nal_do_zatwierdzenia', 'warning'],
  do_wyplaty: ['polecajacy.nal_do_wyplaty', 'accent'],
  wyplacone: ['polecajacy.nal_wyplacone', 'success'],
  odrzucone: ['polecajacy.nal_odrzucone', 'neutral'],
  brak: ['polecajacy.nal_brak'],
}

const statusyUmowy: Labels = {
  do_akceptacji: ['polecajacy.umowa_do_akceptacji', 'warning'],
  do_ponownej_akceptacji: ['polecajacy.umowa_do_ponownej_akceptacji', 'warning'],
  zaakceptowana: ['polecajacy.umowa_zaakceptowana', 'success'],
}

const typy: Labels = {
  kwota_za_kontakt: ['polecajacy.typ_kwota_za_kontakt'],
  kwota_za_sprzedaz: ['polecajacy.typ_kwota_za_sprzedaz'],
  procent_prowizji: ['polecajacy.typ_procent_prowizji'],
  procent_skladki: ['polecajacy.typ_procent_skladki'],
  indywidualne: ['polecajacy.typ_indywidualne'],
}

const warunki: Labels = {
  po_oplaceniu_1_skladki: ['polecajacy.warunek_po_oplaceniu_1_skladki'],
  po_zawarciu: ['polecajacy.warunek_po_zawarciu'],
}

const tematy: Labels = {
  Życie: ['polecajacy.temat_Życie'],
  Zdrowie: ['polecajacy.temat_Zdrowie'],
  Dom: ['polecajacy.temat_Dom'],
  Auto: ['polecajacy.temat_Auto'],
  Firma: ['polecajacy.temat_Firma'],
  Emerytura: ['polecajacy.temat_Emerytura'],
  Inne: ['polecajacy.temat_Inne'],
}

export interface Plakietka {
  label: string
  tone: Tone
}

/** How the stored values of the referrers are called. One that is not known shows as it is stored. */
export function useEtykietyPolecajacych() {
  const { t: T } = useText('polecajacy')
  const { t } = useText()
  const badge =
    (labels: Labels) =>
    (value = ''): Plakietka => {
      const [key, tone = 'neutral'] = labels[value] ?? []
      return { label: key ? t(key) : value, tone }
    }
  return {
    T,
    statusPol: badge(statusyPolecajacego),
    etap: badge(etapy),
    statusNal: badge(statusyNaliczen),
    umowa: badge(statusyUmowy),
    typ: (value?: string) => badge(typy)(value).label,
    warunek: (value?: string) => badge(warunki)(value).label,
    temat: (value?: string) => badge(tematy)(value || 'Inne').label,
  }
}

/** How speech is shaped for the fields of a person. */
export const trybyDyktowaniaPol = {
  imie: 'imie',
  nazwisko: 'imie',
  firma: 'imie',
  miejscowosc: 'imie',
  telefon: 'telefon',
  email: 'email',
  nip: 'nip',
} as const satisfies Record<string, TrybDyktowania>
