/*
 * Gives each person on the staff the same set of personal notes, some plain and some checklists.
 * Two small builders shape the notes once, and the step then copies them per person with an owner
 * and a date of its own. Everything is stored in one call.
 */
import { dataPath, personalNotesCollection } from '@/core/database/paths'
import type { PersonalNote } from '@/core/records/calendar'
import { type DemoStep, storeAll } from '../demoStep'

function textNote(title: string, color: string, content: string): PersonalNote {
  return { title, color, content, isChecklist: false, items: [] }
}

/**
 * Finished items come first and ids count from 1 across both lists. With one done and three open,
 * the ids are 1 to 4 and only the first is completed.
 */
function checklist(title: string, color: string, done: string[], open: string[]): PersonalNote {
  const items = [...done, ...open].map((text, index) => ({ id: index + 1, text, completed: index < done.length }))
  return { title, color, content: '', isChecklist: true, items }
}

/** Newest first. */
const notes = [
  {
    ...checklist(
      'Na ten tydzień',
      'yellow',
      ['Rozliczyć prowizje'],
      ['Oddzwonić do zaległych', 'Wysłać trzy oferty na dom', 'Umówić przeglądy rocznicowe'],
    ),
    isPinned: true,
  },
  textNote(
    'Pytania na pierwsze spotkanie',
    'blue',
    'Kto jest na Pana utrzymaniu?\nJakie kredyty spłacacie?\nCo by się stało, gdyby zabrakło jednej pensji?',
  ),
  checklist(
    'Dokumenty do polisy na dom',
    'green',
    ['Akt notarialny', 'Rok budowy i metraż'],
    ['Numer umowy kredytu do cesji', 'Zdjęcia zabezpieczeń'],
  ),
  textNote(
    'Pomysł: akcja NNW szkolne',
    'orange',
    'W sierpniu napisać do wszystkich rodziców z bazy. Przygotować porównanie trzech wariantów.',
  ),
  textNote(
    'Po szkoleniu',
    'white',
    'Najpierw potrzeba, potem cena. Po ofercie zawsze umówić konkretny termin następnej rozmowy.',
  ),
  checklist('Do teczki na spotkanie', 'purple', ['Wizytówki'], ['Analiza potrzeb', 'OWU i karta produktu']),
  textNote('Godziny infolinii', 'teal', 'Likwidacja szkód odbiera najszybciej przed 9:00. Ocena ryzyka tylko mailem.'),
]

export default {
  order: 40,
  fill({ documents, people, clock, random }) {
    const records = Object.values(people).flatMap(({ email }) =>
      notes.map((note, index) => {
        // The square makes the gaps grow with the place in the list. Place 0 is always on workday
        // -1, while place 2 falls between -33 and -73. The hour lies between 9:00 and 17:00, and
        // both numbers are drawn anew for every person.
        const written = clock.moment(clock.workday(-1 - index ** 2 * random.between(8, 18)), random.between(540, 1020))
        // The default for isPinned stands before the note, so a note that sets it keeps its own
        // value. Equal times mean that the note was never edited.
        const record: PersonalNote = { isPinned: false, ...note, user: email, createdAt: written, lastEdit: written }
        return [dataPath(personalNotesCollection, random.id()), record] as const
      }),
    )
    return storeAll(documents, records)
  },
} satisfies DemoStep
