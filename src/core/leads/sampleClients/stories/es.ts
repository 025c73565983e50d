import type { SampleStories } from '../sampleClient'

export default {
  fresh: {
    name: 'Ana Ejemplo',
    needs: 'Protección familiar tras nacer su hijo',
    note: 'Dejó su número en la web. Pide que la llamen después de las 16:00.',
  },
  contacted: {
    name: 'Marcos Prueba',
    needs: 'Protección de la hipoteca',
    note: 'Hipoteca a 25 años. Quiere comparar dos opciones.',
    nextStep: 'Comentar la oferta enviada',
  },
  booked: {
    name: 'Carmen Modelo',
    needs: 'Protección de ingresos por enfermedad',
    note: 'Es autónoma. Decidirá con su marido.',
    nextStep: 'Hacer el análisis de necesidades',
  },
  insured: {
    name: 'Pedro Muestra',
    needs: 'Seguro de vida para él y su esposa',
    note: 'Satisfecho con la póliza. En primavera, hablar del seguro de hogar.',
    product: 'Protección familiar',
  },
} satisfies SampleStories
