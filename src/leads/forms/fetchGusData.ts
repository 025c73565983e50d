import { aiLanguageRule, cleanAiJson } from '@/core/ai/aiText'
import type { Company } from '@/core/records/company'
import { translate } from '@/core/texts/text'
import { UserError } from '@/core/texts/userError'
import { aiAnswerText, postAi } from '@/platform/aiGateway'
import { setAiToast } from '@/ui/aiToast'

interface FoundCompany {
  name?: string
  address?: string
  phone?: string
  email?: string
  website?: string
  desc?: string
}

/** Searches the web for a company, where the server has a model but no register. `nip` has ten digits. */
export async function fetchGusData(nip: string): Promise<Company> {
  setAiToast(translate('app.toastAiSearching'))
  try {
    const geminiPayload = {
      contents: [{ parts: [{ text: companyPrompt(nip) }] }],
      tools: [{ google_search: {} }],
      safetySettings: [{ category: 'HARM_CATEGORY_DANGEROUS_CONTENT', threshold: 'BLOCK_NONE' }],
    }
    const { ok, answer } = await postAi({ model: 'gemini-3.1-pro-preview', geminiPayload }, { isSearch: true })
    const found: FoundCompany = JSON.parse(cleanAiJson((ok && aiAnswerText(answer)) || '{}'))
    if (!found.name) throw new Error('No company in the answer')
    return {
      ...{ ulica: '', nrDomu: '', kodPocztowy: '', miasto: '' },
      nazwa: found.name,
      adres: found.address,
      telefon: found.phone,
      email: found.email,
      www: found.website,
      opisAI: `NIP: ${nip} (${found.desc || 'Firma'})`,
    }
  } catch (error) {
    console.error('Błąd wyszukiwania firmy przez AI:', error)
    throw new UserError(translate('app.toastCompanyNotFound'))
  }
}

function companyPrompt(nip: string): string {
  return `Znajdź w internecie aktualne dane polskiej firmy o numerze NIP ${nip}.
Zwróć wyłącznie JSON: {"name": "", "address": "ulica, numer, kod, miasto", "phone": "", "email": "", "website": "", "desc": "krótki opis branży"}. Czego nie znajdziesz, zostaw puste.${aiLanguageRule()}`
}
