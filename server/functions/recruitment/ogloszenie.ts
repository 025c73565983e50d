/*
 * Puts the posted terms into a prompt, asks the model for JSON and answers with a checked title
 * and description. The office's count for the day is taken before the model is called, so an
 * office at its limit costs no generation.
 */
import { z } from 'zod'
import { aiLanguageRule, parseAiJson, stripSpacedDashes } from '@/core/ai/aiText'
import { msPerDay } from '@/core/time/days'
import { officeOfCaller } from '../../recruitment/officeOfCaller'
import { recruitmentRefusal } from '../../recruitment/refusal'
import { serverFunction } from '../frame/serverFunction'

/**
 * Text that is too long is cut, not refused: 250 characters come out as 200. A field that was not
 * sent becomes an empty string.
 */
const short = z
  .string()
  .default('')
  .transform((text) => text.trim().slice(0, 200))

/**
 * Trimming comes before the length check, so a title of blanks throws instead of being returned as
 * an advertisement.
 */
const written = z.object({ tytul: z.string().trim().min(1), opis: z.string().trim().min(1) })

/** Has a model write a job advertisement out of the terms and a few words about the office. */
export default serverFunction({
  route: '/api/rekrutacja/ogloszenie',
  caller: 'signed-in',
  aiSwitch: 'asystent',
  body: z.object({
    ...{ stanowisko: short, miasto: short, forma: short, wynagrodzenie: short, nazwaBiura: short },
    oBiurze: z
      .string()
      .default('')
      .transform((text) => text.trim().slice(0, 1000)),
    jezyk: z.string().max(5).default('pl'),
  }),
  // `jezyk` is split off because it only steers the language rule; everything left in `terms` goes
  // to the model as data.
  async handle({ body: { jezyk, ...terms }, caller, counters, settings, providers, signal }) {
    const rate = { limit: settings.LIMIT_JOB_ADS_PER_DAY, windowMs: msPerDay }
    const { isAllowed, retryAfterSeconds } = await counters.take(['job-ads', officeOfCaller(caller)], rate)
    if (!isAllowed) throw recruitmentRefusal('limit', { retryAfterSeconds })

    const prompt = `Napisz ogłoszenie o pracę w biurze ubezpieczeń na stronę, na której kandydat od razu wysyła zgłoszenie.
Opieraj się tylko na danych poniżej. Nie wymyślaj kwot, benefitów ani wymagań. Nie wymagaj wieku, płci ani stanu cywilnego.
Pisz prosto i konkretnie: czym jest praca, co dajemy, kogo szukamy. Bez wykrzykników, emotikonów i znaczników.
"tytul": najwyżej 100 znaków. "opis": od 600 do 1500 znaków, akapity oddzielone pustym wierszem.
Odpowiedz samym obiektem JSON z polami "tytul" i "opis".${aiLanguageRule(jezyk)}

DANE: ${JSON.stringify(terms)}`
    const contents = [{ role: 'user' as const, text: prompt }]
    const { text } = await providers.ai.generate({ contents, json: true, temperature: 0.5, signal })
    return stripSpacedDashes(written.parse(parseAiJson(text)))
  },
})
