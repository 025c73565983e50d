/** Why a structure's director or manager was refused, by the answer's `kod`. */
export const bledyAgentowStruktury = {
  email_zajety: 'sek.agenciStruktury.bladEmailZajety',
  juz_zgloszony: 'sek.agenciStruktury.bladJuzZgloszony',
  limit: 'sek.agenciStruktury.bladLimit',
  brak_uprawnien: 'sek.agenciStruktury.bladUprawnienia',
  tylko_dyrektor: 'sek.agenciStruktury.bladTylkoDyrektor',
  tryb: 'sek.agenciStruktury.bladTryb',
  biuro: 'sek.agenciStruktury.bladBiuro',
  imie: 'sek.agenciStruktury.bladImie',
  email: 'sek.agenciStruktury.bladEmail',
  wniosek: 'sek.agenciStruktury.bladWniosek',
  zalatwiony: 'sek.agenciStruktury.bladZalatwiony',
  nie_przyjety: 'sek.PanelRekrutacja.kontoMoznaZalozycDopieroPrzyjetemuKandyd',
  konto_zmienione: 'sek.agenciStruktury.bladKontoZmienione',
} as const

export type StructureRefusal = keyof typeof bledyAgentowStruktury
