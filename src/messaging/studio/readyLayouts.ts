import { emptyBlock } from '@/core/email/renderEmailHtml'
import { answerButton } from './starterBlocks'
import type { EmailBlock } from '@/core/records/messages'
import { translate } from '@/core/texts/text'

const text = (key: string) => translate(`sek.AgentEmailStudio.${key}`)

type Piece = Partial<EmailBlock> & Pick<EmailBlock, 'type'>

interface ReadyLayout {
  id: string
  nameKey: string
  hintKey: string
  blocks: () => Piece[]
}

const button = (key: string, look: Partial<EmailBlock> = {}): Piece => ({
  type: 'button',
  text: text(key),
  ...look,
})

const point = (number: string, key: string): Piece => ({
  type: 'numbered',
  number,
  title: text(key),
  desc: text('uJednoZdanie'),
})

export const emailReadyLayouts: readonly ReadyLayout[] = [
  {
    id: 'oferta',
    nameKey: 'ukladOferta',
    hintKey: 'etykietaDuzyNaglowekWstepPrzyciskI',
    blocks: () => [
      { type: 'eyebrow', content: text('uZaproszenie') },
      { type: 'heading', content: text('uTytulPrzyciagaUwage') },
      { type: 'text', textSize: 'lead', content: text('uWstep') },
      button('umowRozmowe'),
      { type: 'divider' },
      { type: 'eyebrow', color: 'second', content: text('uCoZyskujesz') },
      { type: 'heading', size: 'small', content: text('uTrzyKorzysci') },
      point('01', 'uPierwszaKorzysc'),
      point('02', 'uDrugaKorzysc'),
      point('03', 'uTrzeciaKorzysc'),
      button('umowRozmowe2', { buttonStyle: 'outline' }),
    ],
  },
  {
    id: 'krotka',
    nameKey: 'ukladKrotka',
    hintKey: 'naglowekKilkaZdanIJedenPrzycisk',
    blocks: () => [
      { type: 'heading', content: text('uKrotkoINaTemat') },
      { type: 'text', content: text('uJedenAkapit') },
      button('odpowiedz'),
    ],
  },
  {
    id: 'zdjecie',
    nameKey: 'ukladZeZdjeciem',
    hintKey: 'duzeZdjecieOpisObokIPrzycisk',
    blocks: () => [
      { type: 'heading', content: text('uNaglowekNadZdjeciem') },
      { type: 'image' },
      { type: 'text', content: text('uOpisPodZdjeciem') },
      { type: 'image', layout: 'left', imageWidth: 40, content: text('uTekstObokZdjecia') },
      button('zobaczSzczegoly'),
    ],
  },
  {
    id: 'przypomnienie',
    nameKey: 'ukladPrzypomnienie',
    hintKey: 'ramkaZTerminemIPrzyciskDo',
    blocks: () => [
      { type: 'eyebrow', content: text('uPrzypomnienie') },
      { type: 'heading', content: text('uRocznicaPolisy') },
      { type: 'text', content: text('uCoSieZmieni') },
      { type: 'card', title: text('uTermin'), desc: text('uWpiszDate') },
      button('umowRozmowe2'),
    ],
  },
]

export function blocksOfLayout({ blocks }: ReadyLayout, agentEmail: string): EmailBlock[] {
  return blocks().map((piece, index) => ({
    ...emptyBlock(piece.type, `block-${Date.now()}-${index}`),
    ...piece,
    ...(piece.type === 'button' && answerButton(piece.text ?? '', agentEmail)),
  }))
}
