import type { ServerTime } from '../database/documents'

// Chat

/** The two recipients that are no person: the office's chat and the structure's announcements. */
export const officeChannelId = 'all'
export const companyChannelId = 'firma'

export interface ReplyReference {
  id: string
  text: string
  senderName: string
}

export interface ChatAttachment {
  url: string
  name: string
  /** "image" for any picture, else the file's media type. */
  type: string
  size: number
  expiresAt?: string
  isVoiceMessage?: boolean
  /** A reply that carries a file keeps its reference here, not on the message. */
  replyTo?: ReplyReference | null
}

export interface ChatMessage {
  text: string
  /** Lower case; for a visitor of the web site `guest_` and the visitor's id. */
  senderEmail: string
  senderName: string
  /** A person's e-mail, a guest id, "firma" for the structure's announcements, "all" or none for the office. */
  recipientEmail?: string
  /** Null until the server has confirmed the message. */
  timestamp: ServerTime | null
  read: boolean
  orgId?: string
  /** Set on notices that the system sends for a person, such as "support_request". */
  type?: string
  /** On a notice that names a client, so that it is erased with him. */
  leadId?: string
  guestId?: string
  isFromWeb?: boolean
  isBot?: boolean
  /** It rings nobody's phone. */
  isQuiet?: boolean
  attachment?: ChatAttachment | null
  replyTo?: ReplyReference | null
  strukturaId?: string
  biuraStruktury?: string[]
}

export interface TypingStatus {
  from: string
  to: string
  isTyping: boolean
  updatedAt: string
}

/** Replaced whole by every heartbeat. */
export interface PresenceRecord {
  email: string
  lastActive: string
  name: string
  avatarUrl: string | null
  orgId?: string
}

export interface OsobaKsiazki {
  email: string
  imie: string
  /** The office's name. */
  biuro: string
  orgId: string
  rola: string
  dyrektor: boolean
  mojeBiuro: boolean
}

/** The people of the caller's structure, or without one, of his office. */
export interface KsiazkaAdresowa {
  tryb: 'struktura' | 'biuro'
  czyDyrektor: boolean
  strukturaNazwa: string
  osoby: OsobaKsiazki[]
}

// E-mail

export type EmailStyle = 'editorial' | 'light' | 'dark'
export type EmailFont = 'sans' | 'serif'
export type EmailAlign = 'left' | 'center' | 'right'
export type EmailAccent = 'default' | 'blue' | 'green' | 'orange' | 'gold' | 'purple' | 'teal' | 'magenta'
export type CampaignScenario = 'WELCOME' | 'IDLE_GHOSTS' | 'NEW_FEATURE' | 'MARKETING'
export type SecretariatScenario =
  | 'SECRETARIAT_QUICK'
  | 'SECRETARIAT_APPROVED'
  | 'SECRETARIAT_POLL'
  | 'SECRETARIAT_POLL_DONE'
export type EmailBlockType =
  | 'eyebrow'
  | 'heading'
  | 'text'
  | 'image'
  | 'numbered'
  | 'card'
  | 'button'
  | 'divider'
  | 'spacer'

/** `content`, `title`, `desc` and `text` are HTML: whoever fills them with outside text escapes it first. */
export interface EmailBlock {
  id?: string
  type: EmailBlockType
  content?: string
  align?: EmailAlign | 'justify'
  color?: 'accent' | 'second'
  size?: 'big' | 'small'
  weight?: 'normal' | 'bold'
  textSize?: 'small' | 'normal' | 'lead' | 'title'
  textWeight?: 'light' | 'normal' | 'bold' | 'black'
  url?: string
  /** Per cent of the column. */
  imageWidth?: number | string
  layout?: 'full' | 'left' | 'right'
  alt?: string
  title?: string
  desc?: string
  number?: string | number
  markerStyle?: 'plain' | 'plainDark' | 'circle' | 'square'
  text?: string
  buttonStyle?: 'square' | 'rounded' | 'pill' | 'outline' | 'link'
  fullWidth?: boolean
  height?: number | string
}

export interface EmailFooterLink {
  label: string
  url?: string
}

/** The design of a mail. The subjects are plain text; preheader, brand, headline and footer are HTML. */
export interface EmailTemplate {
  subject?: string
  /** The second subject of an A/B test. */
  subjectB?: string
  style?: EmailStyle
  fontFamily?: EmailFont
  width?: number | string
  preheader?: string
  brandName?: string
  brandTagline?: string
  logoUrl?: string
  logoWidth?: number | string
  logoAlign?: EmailAlign
  mainHeadline?: string
  headlineAlign?: EmailAlign
  footerCompany?: string
  footerText?: string
  footerLinks?: EmailFooterLink[]
  blocks?: EmailBlock[]
  accentColor?: EmailAccent
  /** The name of an accent, or "#" and hex digits. */
  secondColor?: string
  projectName?: string
  /** The saved project that was opened: saving writes there, too. */
  projectId?: string
}

export interface MailQueueItem {
  to: string
  from: string
  /** The user in whose name the mail goes. */
  agentId: string
  agentName: string
  agentEmail: string
  scenario: CampaignScenario | SecretariatScenario
  template: EmailTemplate
  inlineTemplate: true
  status: 'pending' | 'sent' | 'error'
  consentDeclaredByAgent: true
  /** A server time on a campaign's mails, ISO text on the secretariat's. Their lists select by that difference. */
  createdAt: ServerTime | string | null
  recipientName: string
  createdBy?: string
  /** The secretariat's request that its adviser approved. */
  requestId?: string
  approvedBy?: string
  leadId?: string | null
  projectId?: string
  projectName?: string
  pollId?: string
  subjectVariant?: 'A' | 'B'
  /** The open page that a campaign was confirmed on. */
  page?: string
  /** Without it the mail goes at once. */
  scheduledAt?: ServerTime
  sentAt?: string | number
  /** It ended as an error because the server could send no e-mail then. */
  hadNoMailServer?: boolean
  /** It ended as an error because an earlier state was restored, in which it still waited: it may have gone out. */
  wasRestored?: boolean
  /** It ended as an error because the line broke when the mail server had it: it may have gone out. */
  mayHaveLeft?: boolean
  /** It ended as an error since its sender was switched off, or the client has another adviser. */
  notSentBecause?: 'accountOff' | 'otherAdviser'
  /** What the client's history said of it, while it says that the mail waits. Set once its writer was told so. */
  entryBefore?: string
  opened?: boolean
}
