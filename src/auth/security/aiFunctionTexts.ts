import type { AiFunctionKey } from '@/core/ai/aiFunctions'

/** `nazwaPl` goes into the office's journal, which is kept in Polish; the others are keys of texts. */
export const aiFunctionTexts: Record<AiFunctionKey, { nazwaPl: string; nazwa: string; opis: string; skutek: string }> =
  {
    asystent: {
      nazwaPl: 'Asystent i analizy',
      nazwa: 'sek.SettingsView.aiAsystentIAnalizy',
      opis: 'sek.SettingsView.aiOpisAsystent',
      skutek: 'sek.SettingsView.aiSkutekAsystent',
    },
    notatki: {
      nazwaPl: 'Analiza notatek',
      nazwa: 'sek.SettingsView.aiAnalizaNotatek',
      opis: 'sek.SettingsView.aiOpisNotatki',
      skutek: 'sek.SettingsView.aiSkutekNotatki',
    },
    dyktafon: {
      nazwaPl: 'Dyktafon',
      nazwa: 'sek.SettingsView.aiDyktafon',
      opis: 'sek.SettingsView.aiOpisDyktafon',
      skutek: 'sek.SettingsView.aiSkutekDyktafon',
    },
    wizytowka: {
      nazwaPl: 'Skan wizytówki',
      nazwa: 'sek.SettingsView.aiSkanWizytowki',
      opis: 'sek.SettingsView.aiOpisWizytowka',
      skutek: 'sek.SettingsView.aiSkutekWizytowka',
    },
    dokumenty: {
      nazwaPl: 'Odczyt dokumentów',
      nazwa: 'sek.SettingsView.aiOdczytDokumentow',
      opis: 'sek.SettingsView.aiOpisDokumenty',
      skutek: 'sek.SettingsView.aiSkutekDokumenty',
    },
    detektyw: {
      nazwaPl: 'Weryfikacja kontrahenta',
      nazwa: 'sek.SettingsView.aiWeryfikacjaKontrahenta',
      opis: 'sek.SettingsView.aiOpisDetektyw',
      skutek: 'sek.SettingsView.aiSkutekDetektyw',
    },
  }
