/*
 * Gives the demo agent up to two trainer sessions, one recorded conversation and one live one with
 * tips. The fixed texts are paired by position with the agent's own clients, who supply the name
 * and lead id, while the clock supplies the date. The finished sessions are stored under the
 * agent's uid.
 */
import { trainerSessionsPath } from '@/core/database/paths'
import type { SesjaTrenera } from '@/core/records/trainer'
import { type DemoStep, storeAll } from '../demoStep'

/**
 * The omitted fields depend on the client and the clock, so they are added in `fill`.
 */
type Talk = Omit<SesjaTrenera, 'name' | 'createdAt' | 'leadId'>

/**
 * A recorded talk has a transcript and a summary but no tips.
 */
const recorded: Talk = {
  mode: 'record',
  company: null,
  tips: [],
  transcript:
    'Dzień dobry, dzwonię w sprawie ubezpieczenia, o które Pan pytał. Co sprawiło, że zaczął Pan o nim myśleć? ' +
    'Urodziła nam się córka i zostaliśmy z jednym dochodem. Rozumiem. Z czego zapłaciliby Państwo ratę, gdyby przez pół roku go zabrakło? ' +
    'Szczerze mówiąc, nie wiem, mamy oszczędności na dwa miesiące. Proponuję spotkanie we troje w czwartek o siedemnastej. Dobrze, będziemy.',
  summary: `## 📋 O czym była rozmowa
Klient został jedynym żywicielem rodziny i szuka ochrony dochodu. Umówił się na spotkanie razem z żoną.

## 👤 Co wiemy o kliencie
- Ma małą córkę i jeden dochód
- Oszczędności wystarczą na dwa miesiące

## 🎯 Potrzeby i obawy
- Boi się o ratę kredytu: „mamy oszczędności na dwa miesiące”

## 🌡️ Nastawienie klienta
**Na koniec:** CIEPŁY
Otworzył się po pytaniu o pół roku bez dochodu.

## ⚠️ Obiekcje klienta
Brak

## 🧭 Nieomówione obszary ochrony
- Zdrowie i leczenie: przy jednym dochodzie długa choroba uderza podwójnie.

## 📌 Ustalenia i następny krok
- Spotkanie we troje w czwartek o 17:00.

---

# 🎓 Trening dla Ciebie
*Widzisz to tylko Ty. Ta część nie trafia do karty klienta.*

## ✅ Co zadziałało
- Pytanie o pół roku bez dochodu: klient sam policzył, na ile wystarczą oszczędności.

## 🔧 Do poprawy
**Co się stało:** Nie padło pytanie o kwotę kredytu.
**Dlaczego to ważne:** Bez niej nie policzysz sumy ubezpieczenia.
**Następnym razem:** „Ile zostało do spłaty i do kiedy?”

## 🎯 Jedna rzecz na następne spotkanie
Zacznij od kwoty kredytu i raty.`,
}

/**
 * The reverse of the recorded one: it has timed tips, and nothing is summarized.
 */
const live: Talk = {
  mode: 'live',
  company: null,
  summary: '',
  tips: [
    { time: '10:04:12', text: 'OBIEKCJA: mam w pracy → zapytaj o sumę i ile miesięcy starczy' },
    { time: '10:07:45', text: 'EMOCJA: niepokój o dzieci → nazwij to, potem pytanie' },
    { time: '10:11:30', text: 'RÓB: pyta, od kiedy działa; zaproponuj wniosek' },
  ],
  transcript:
    'Mam już ubezpieczenie w pracy. To dobrze, że Pani je ma. Jaka jest tam suma? Chyba trzydzieści tysięcy. Na ile miesięcy by to wystarczyło? ' +
    'Na pół roku, może mniej. Martwię się głównie o dzieci. A od kiedy taka polisa by działała?',
}

/** Only their owner sees them, so the agent whose screens are looked at gets them. */
export default {
  order: 140,
  fill({ documents, people, clients, clock, random }) {
    const { agent } = people
    // Clients are matched to the agent by email, so a session is never linked to another agent's
    // client.
    const own = clients.filter((client) => client.agent.email === agent.email)
    // Cutting the list to the number of own clients guarantees that `own[place]` exists. With one
    // client only the recorded talk is stored, with none the list is empty.
    const sessions = [recorded, live].slice(0, own.length).map((talk, place) => {
      const { id, lead } = own[place]
      // The first session falls on `workday(-2)`, the second on `workday(-5)`.
      const createdAt = clock.moment(clock.workday(-2 - place * 3), 10 * 60 + 20)
      const session: SesjaTrenera = { ...talk, name: `Rozmowa: ${lead.name}`, createdAt, leadId: id }
      return [trainerSessionsPath(agent.uid, random.id()), session] as const
    })
    // The promise is returned so that the caller can wait for the storing and see its failure.
    return storeAll(documents, sessions)
  },
} satisfies DemoStep
