/*
 * Romanian wording for the same four sample leads, with people's names and texts written for that
 * language and the stage keys left in English.
 */
import type { SampleStories } from '../sampleClient'

/**
 * The details agree with the other languages: a call after 16:00, a loan over 25 years with two
 * variants, home insurance in spring.
 */
export default {
  fresh: {
    name: 'Ana Exemplu',
    needs: 'Protecția familiei după nașterea copilului',
    note: 'A lăsat numărul pe site. Dorește un apel după ora 16.',
  },
  contacted: {
    name: 'Marius Test',
    needs: 'Protecția creditului ipotecar',
    note: 'Credit pe 25 de ani. Vrea să compare două variante.',
    nextStep: 'Discutarea ofertei trimise',
  },
  booked: {
    name: 'Cătălina Model',
    needs: 'Protecția venitului în caz de boală',
    note: 'Are propria firmă. Va decide împreună cu soțul.',
    nextStep: 'Efectuarea analizei nevoilor',
  },
  insured: {
    name: 'Petru Probă',
    needs: 'Asigurare de viață pentru el și soție',
    note: 'Mulțumit de poliță. În primăvară discutăm asigurarea locuinței.',
    product: 'Protecția familiei',
  },
} satisfies SampleStories
