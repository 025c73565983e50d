import { aiLanguageInstruction } from '@/core/ai/aiText'
import { emptyBlock, firstNamePlaceholder } from '@/core/email/renderEmailHtml'
import { answerButton } from './starterBlocks'
import type { EmailBlock, EmailTemplate } from '@/core/records/messages'
import { translate } from '@/core/texts/text'
import { callAiGateway } from '@/platform/aiGateway'

interface Draft {
  subject?: string
  headline?: string
  cardTitle?: string
  cardDesc?: string
  buttonText?: string
  sections?: { type?: string; content?: string }[]
}

function campaignPrompt(brief: string, campaign: string): string {
  const rule = aiLanguageInstruction()
  return `${rule}

You are a senior marketing copywriter and e-mail strategist specialised in insurance. You work for an independent insurance agent and write the content of a marketing e-mail campaign of the type "${campaign}".

AGENT'S BRIEF: "${brief}"

GOAL: excellent, persuasive, polished content on a par with top insurance and banking campaigns. It builds trust and interest and moves the recipient to act; it is professional and credible, never pushy.

RULES:
1. A professional, formal insurance and banking tone with the formal address of the target language.
2. Use the placeholder ${firstNamePlaceholder()} exactly once, where the recipient's first name belongs.
3. A benefit-driven subject of at most about 60 characters.
4. A short headline of at most about 6 words.
5. Build the e-mail as a sequence of sections that alternate short text paragraphs with picture placeholders, like a real marketing layout: 2 to 3 picture placeholders in all, placed where a photo or illustration strengthens the message.
6. Every text section is plain text without markdown: 1 to 3 short sentences, warm and focused on the recipient's benefit.
7. Optionally one card with a short title and description of a key benefit or offer.
8. A short call-to-action button label of at most about 4 words.
9. No emojis, no markdown, no commentary, and no company or brand name, real or invented.
10. Write like a real, experienced agent, with no detectable AI patterns. Vary sentence length within each section. Never use stock phrases such as "w dzisiejszych czasach", "mam nadzieję, że ten e-mail zastanie Cię w dobrym zdrowiu", "z przyjemnością informujemy", "nie mogą Państwo przegapić", "warto podkreślić", "kompleksowe rozwiązanie", "zapraszamy do zapoznania się", "podsumowując", "in today's fast-paced world", "unlock", "leverage", "seamless", "elevate", "delve", "boast", "game-changer", "furthermore". No perfectly symmetric three-item lists or balanced parallel sentences; few em dashes, semicolons or bullet-like phrases; no generic hype, and no exclamation marks unless truly warranted. Write as somebody who knows the recipient's situation.

Answer with raw JSON only, without markdown or backticks. The sections define the full body order; mix "text", "image" (no fields) and at most one "card" (no fields; it uses cardTitle and cardDesc):
{"subject":"","headline":"","cardTitle":"","cardDesc":"","buttonText":"","sections":[{"type":"text","content":""},{"type":"image"},{"type":"text","content":""},{"type":"card"},{"type":"image"},{"type":"text","content":""}]}

${rule}`.trim()
}

export function blocksOfDraft(draft: Draft, agentEmail: string): EmailBlock[] {
  const { sections = [], cardTitle, cardDesc, buttonText } = draft
  const start = `b-${Date.now()}`
  const blocks = sections.flatMap((section, index): EmailBlock[] => {
    const block = (type: EmailBlock['type']) => emptyBlock(type, `${start}-${index}`)
    if (section?.type === 'text' && section.content)
      return [{ ...block('text'), content: String(section.content), textSize: 'lead' }]
    if (section?.type === 'image') return [block('image')]
    return section?.type === 'card' && cardTitle ? [{ ...block('card'), title: cardTitle, desc: cardDesc ?? '' }] : []
  })
  if (buttonText) blocks.push({ ...emptyBlock('button', `${start}-btn`), ...answerButton(buttonText, agentEmail) })
  return blocks
}

/** What the template takes over. Throws when the answer is no whole campaign. */
export async function generateCampaignDraft(
  brief: string,
  campaign: string,
  agentEmail: string,
): Promise<Partial<EmailTemplate>> {
  const options = { provider: 'gemini', model: 'gemini-3-flash-preview', temperature: 0.7, expectJson: true } as const
  const draft = JSON.parse((await callAiGateway(campaignPrompt(brief.trim(), campaign), options)) ?? '{}') as Draft
  if (!draft?.subject || !Array.isArray(draft.sections) || draft.sections.length === 0)
    throw new Error(translate('emailStudio.aiGenericError'))
  return {
    subject: String(draft.subject),
    ...(draft.headline && { mainHeadline: String(draft.headline) }),
    blocks: blocksOfDraft(draft, agentEmail),
  }
}
