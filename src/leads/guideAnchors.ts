/** The ids of the elements that the guide points at. Only the guide's anchor lead carries them. */
export const guideAnchors = {
  editLead: 'guide-edytuj-dane',
  sms: 'guide-sms-karta',
  call: 'guide-telefon-karta',
  maps: 'guide-adres-mapy',
  nearby: 'guide-okolica',
  backgroundCheck: 'guide-detektyw',
  documents: 'guide-dokumenty',
  management: 'guide-zarzadzanie',
  support: 'guide-wsparcie',
  archive: 'guide-archiwizuj',
  gdpr: 'guide-rodo',
  noteMicrophone: 'guide-notatka-mikrofon',
  statusChips: 'guide-przyciski-statusow',
  saleChip: 'guide-status-sprzedaz',
  planner: 'guide-planer',
  analysis: 'guide-kelvo-intelligence',
  needs: 'guide-analiza-potrzeb',
}

/** Empty on every other lead. */
export type GuideAnchors = Partial<typeof guideAnchors>

/** The same for the list's top bar, and for the anchor lead's row. */
export const listAnchors = {
  viewModes: 'guide-filtry-widoku',
  priorities: 'guide-filtr-priorytety',
  allLeads: 'guide-filtr-wszystkie',
  noContact: 'guide-filtr-brak-kontaktu',
  newLead: 'guide-nowy-klient',
  dataMenu: 'guide-import-dane',
  labelFilter: 'guide-filtr-etykiet',
  risk: 'guide-radar-ryzyka',
  duplicate: 'guide-duplikat-alert',
  pin: 'guide-pinezka',
  labels: 'guide-etykiety-wiersz',
  status: 'guide-status-pasek',
  call: 'guide-numer-pasek',
}

export const addLeadAnchors = {
  microphone: 'guide-mikrofon-nowy-klient',
  businessCard: 'guide-wizytowka-nowy-klient',
}
