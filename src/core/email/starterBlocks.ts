import type { CampaignScenario, EmailBlock, EmailBlockType } from '../records/messages'
import { publicUrl } from '../settings'
import { translate, type Translate } from '../text'
import { emptyBlock } from './renderEmailHtml'

interface StarterKeys {
  text: string
  card?: { title: string; desc: string }
  button: string
}

const starterKeys: Record<CampaignScenario, StarterKeys> = {
  WELCOME: {
    text: 'emailStudio.starterTemplates.WELCOME.text',
    card: {
      title: 'emailStudio.starterTemplates.WELCOME.cardTitle',
      desc: 'emailStudio.starterTemplates.WELCOME.cardDesc',
    },
    button: 'emailStudio.starterTemplates.WELCOME.buttonText',
  },
  IDLE_GHOSTS: {
    text: 'emailStudio.starterTemplates.IDLE_GHOSTS.text',
    button: 'emailStudio.starterTemplates.IDLE_GHOSTS.buttonText',
  },
  NEW_FEATURE: {
    text: 'emailStudio.starterTemplates.NEW_FEATURE.text',
    card: {
      title: 'emailStudio.starterTemplates.NEW_FEATURE.cardTitle',
      desc: 'emailStudio.starterTemplates.NEW_FEATURE.cardDesc',
    },
    button: 'emailStudio.starterTemplates.NEW_FEATURE.buttonText',
  },
  MARKETING: {
    text: 'emailStudio.starterTemplates.MARKETING.text',
    card: {
      title: 'emailStudio.starterTemplates.MARKETING.cardTitle',
      desc: 'emailStudio.starterTemplates.MARKETING.cardDesc',
    },
    button: 'emailStudio.starterTemplates.MARKETING.buttonText',
  },
}

/** What a campaign says before the agent has written anything. */
export function buildStarterBlocks(scenario: CampaignScenario, t: Translate = translate): EmailBlock[] {
  const { text, card, button } = starterKeys[scenario]
  const block = (type: EmailBlockType, index: number) => emptyBlock(type, `b-${Date.now()}-${index}`)
  return [
    { ...block('text', 0), content: t(text), textSize: 'lead' },
    ...(card ? [{ ...block('card', 1), title: t(card.title), desc: t(card.desc) }] : []),
    { ...block('button', 2), text: t(button), url: publicUrl },
  ]
}
