/*
 * Turkish wording for the four sample leads, keyed by stage like its Polish, Romanian and Slovak
 * counterparts.
 */
import type { SampleStories } from '../sampleClient'

/**
 * The time in `fresh` is followed by a typographic apostrophe, which does not end the
 * single-quoted string; a straight one there would need escaping.
 */
export default {
  fresh: {
    name: 'Ayşe Örnek',
    needs: 'Doğumdan sonra aileyi koruma',
    note: 'Numarasını sitede bıraktı. 16.00’dan sonra aranmak istiyor.',
  },
  contacted: {
    name: 'Murat Deneme',
    needs: 'Konut kredisi güvencesi',
    note: '25 yıllık kredi. İki seçeneği karşılaştırmak istiyor.',
    nextStep: 'Gönderilen teklifi görüşmek',
  },
  booked: {
    name: 'Kader Model',
    needs: 'Hastalıkta gelir koruması',
    note: 'Kendi işini yürütüyor. Eşiyle karar verecek.',
    nextStep: 'İhtiyaç analizi yapmak',
  },
  insured: {
    name: 'Polat Numune',
    needs: 'Kendisi ve eşi için hayat sigortası',
    note: 'Poliçeden memnun. İlkbaharda konut sigortası görüşülecek.',
    product: 'Aile koruması',
  },
} satisfies SampleStories
