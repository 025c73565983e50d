/*
 * Builds the blocks a campaign's letter starts with, from translation keys kept per scenario. The
 * texts are translated when the blocks are built, so they follow the language of that moment. The
 * target of the button is chosen by its translated label, and opening a stored template uses the
 * same choice to replace old links.
 */
import { mailtoLink } from '@/core/texts/links'
import type { CampaignScenario, EmailBlock, EmailBlockType } from '@/core/records/messages'
import { clientPortalUrl } from '@/core/settings'
import { translate } from '@/core/texts/text'
import { emptyBlock } from '@/core/email/renderEmailHtml'

interface StarterKeys {
  text: string
  card?: { title: string; desc: string }
  button: string
}

/**
 * Record asks for an entry for every CampaignScenario, so a new scenario does not compile until it
 * has its keys here. An entry without a card yields a letter of two blocks.
 */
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

/** A ready button leads clients to their portal if it names it, and else writes to the agent. */
export function answerButton(text: string, agentEmail: string): Pick<EmailBlock, 'text' | 'url'> {
  // The label is compared as translated now, not by its key, because a stored block holds only the
  // text.
  const isPortal = text === translate(starterKeys.WELCOME.button)
  if (isPortal && clientPortalUrl) return { text, url: clientPortalUrl }
  // Without a portal address the label that names the portal has to change too, or it would
  // promise a page and open a mail. Other labels stay as they are.
  return {
    text: isPortal ? translate('emailStudio.starterTemplates.WELCOME.buttonWithoutPortal') : text,
    url: mailtoLink(agentEmail),
  }
}

/** What a campaign says before the agent has written anything. */
export function buildStarterBlocks(scenario: CampaignScenario, agentEmail: string): EmailBlock[] {
  const { text, card, button } = starterKeys[scenario]
  // All blocks may be built within one millisecond, so the index is what keeps their ids apart.
  // The button keeps index 2 even where there is no card.
  const block = (type: EmailBlockType, index: number) => emptyBlock(type, `b-${Date.now()}-${index}`)
  const isWithoutPortal = scenario === 'WELCOME' && !clientPortalUrl
  const description = isWithoutPortal ? 'emailStudio.starterTemplates.WELCOME.cardDescWithoutPortal' : card?.desc
  // The order here is the order in the letter. answerButton is spread last so that its text and
  // url replace those of the empty block.
  return [
    { ...block('text', 0), content: translate(text), textSize: 'lead' },
    ...(card ? [{ ...block('card', 1), title: translate(card.title), desc: translate(description ?? '') }] : []),
    { ...block('button', 2), ...answerButton(translate(button), agentEmail) },
  ]
}
