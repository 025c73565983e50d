import type { SampleStories } from '../sampleClient'

export default {
  fresh: {
    name: 'Anne Exemple',
    needs: 'Protéger la famille après une naissance',
    note: 'A laissé son numéro sur le site. À rappeler après 16 h.',
  },
  contacted: {
    name: 'Marc Essai',
    needs: 'Assurance du prêt immobilier',
    note: 'Prêt sur 25 ans. Veut comparer deux formules.',
    nextStep: 'Discuter du devis envoyé',
  },
  booked: {
    name: 'Catherine Modèle',
    needs: 'Maintien du revenu en cas de maladie',
    note: 'Dirige son entreprise. Décidera avec son mari.',
    nextStep: 'Faire l’analyse des besoins',
  },
  insured: {
    name: 'Pierre Spécimen',
    needs: 'Assurance décès pour lui et son épouse',
    note: 'Satisfait du contrat. Parler de l’assurance habitation au printemps.',
    product: 'Protection famille',
  },
} satisfies SampleStories
