// The public settings of the installation. The server writes them into the page; nothing is baked into the build.

export interface PublicSettings {
  appId: string
  publicUrl: string
  /** Earlier ones, which records still name. */
  formerUrls: string[]
  functionsBaseUrl: string
  leadHubFunctionsBase: string
  superAdminEmails: string[]
  supportAddress: string
  supportPhone: string
  headOfficeId: string
  logoUrl: string
  agencyLogoUrl: string
  brandLine: string
  /** The product's web site and its two legal pages; links to them show only when they are set. */
  websiteUrl: string
  termsUrl: string
  privacyUrl: string
  /** Where a new office registers. */
  registrationUrl: string
  /** The host that opens addresses on a map. */
  mapsUrl: string
  /** Whether people can sign in through an outside identity provider. */
  hasIdentityProvider: boolean
  /** Whether the addresses of leads are put on the map. */
  hasGeocoder: boolean
  /** Whether there is an AI to ask. */
  hasAi: boolean
  /** Whether e-mails leave this server. */
  hasMail: boolean
  hasSms: boolean
  /** Whether notifications reach phones. */
  hasPush: boolean
  /** Whether the operator can read what has not left. */
  hasOutbox: boolean
  /** Where clients see their own policies; empty when there is no such site. */
  clientPortalUrl: string
  /** The guide's videos that this installation has. */
  guideVideos: string[]
}

export let appId = 'ubahw-mpi-vurb'
/** Links for people outside, and `/api/…` routes in the phone shell, start with this, never with the page's origin. */
export let publicUrl = 'http://localhost:3000'
export let formerUrls: readonly string[] = []
export let functionsBaseUrl = '/fn'
export let leadHubFunctionsBase = '/fn'
export let SUPER_ADMIN_EMAILS: readonly string[] = ['owner@kelvo.example']
/** The owner's account. */
export let SUPER_ADMIN_EMAIL = SUPER_ADMIN_EMAILS[0]
export let supportAddress = 'support@kelvo.example'
export let supportPhone = ''
export let headOfficeId = 'kelvo-main'
export let LOGO_URL = '/logo.svg'
export let agencyLogoUrl = ''
export let brandLine = ''
export let websiteUrl = ''
export let termsUrl = ''
export let privacyUrl = ''
export let registrationUrl = ''
export let mapsUrl = 'https://www.google.com'
export let hasIdentityProvider = false
export let hasGeocoder = false
export let hasAi = true
export let hasMail = true
export let hasSms = true
export let hasPush = true
export let hasOutbox = true
export let clientPortalUrl = ''
export let guideVideos: readonly string[] = []

/** Called once, before anything else runs. Read these values inside functions, not while a module loads. */
export function applyPublicSettings(settings: PublicSettings): void {
  appId = settings.appId
  publicUrl = settings.publicUrl
  formerUrls = settings.formerUrls
  functionsBaseUrl = settings.functionsBaseUrl
  leadHubFunctionsBase = settings.leadHubFunctionsBase
  SUPER_ADMIN_EMAILS = settings.superAdminEmails
  SUPER_ADMIN_EMAIL = settings.superAdminEmails[0]
  supportAddress = settings.supportAddress
  supportPhone = settings.supportPhone
  headOfficeId = settings.headOfficeId
  LOGO_URL = settings.logoUrl
  agencyLogoUrl = settings.agencyLogoUrl
  brandLine = settings.brandLine
  websiteUrl = settings.websiteUrl
  termsUrl = settings.termsUrl
  privacyUrl = settings.privacyUrl
  registrationUrl = settings.registrationUrl
  mapsUrl = settings.mapsUrl
  hasIdentityProvider = settings.hasIdentityProvider
  hasGeocoder = settings.hasGeocoder
  hasAi = settings.hasAi
  hasMail = settings.hasMail
  hasSms = settings.hasSms
  hasPush = settings.hasPush
  hasOutbox = settings.hasOutbox
  clientPortalUrl = settings.clientPortalUrl
  guideVideos = settings.guideVideos
}
