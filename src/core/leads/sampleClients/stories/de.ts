import type { SampleStories } from '../sampleClient'

export default {
  fresh: {
    name: 'Anna Beispiel',
    needs: 'Absicherung der Familie nach der Geburt',
    note: 'Hat ihre Nummer auf der Website hinterlassen. Rückruf nach 16 Uhr.',
  },
  contacted: {
    name: 'Max Mustermann',
    needs: 'Absicherung der Baufinanzierung',
    note: 'Darlehen über 25 Jahre. Möchte zwei Varianten vergleichen.',
    nextStep: 'Angebot besprechen',
  },
  booked: {
    name: 'Katrin Musterfrau',
    needs: 'Einkommensschutz bei Krankheit',
    note: 'Ist selbstständig. Entscheidet mit ihrem Mann.',
    nextStep: 'Bedarfsanalyse durchführen',
  },
  insured: {
    name: 'Peter Probe',
    needs: 'Lebensversicherung für sich und seine Frau',
    note: 'Zufrieden mit dem Vertrag. Im Frühjahr die Hausversicherung ansprechen.',
    product: 'Familienschutz',
  },
} satisfies SampleStories
