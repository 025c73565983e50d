// Writes a person's meetings into a calendar of its own in his Google account, and touches no other.
import { createHash } from 'node:crypto'
import type { Settings } from '../settings'
import { askOutside, bearer, notConfigured } from './askOutside'
import { type CalendarGrant, CalendarLost, NotConfigured, type OutsideCalendar, ProviderFailure } from './contract'

const calendars = 'https://www.googleapis.com/calendar/v3/calendars'
const scope = 'openid email https://www.googleapis.com/auth/calendar.app.created'

const withoutCalendar: OutsideCalendar = {
  isConfigured: false,
  consentUrl() {
    throw new NotConfigured()
  },
  exchangeCode: notConfigured,
  upsert: notConfigured,
  remove: notConfigured,
  revoke: notConfigured,
}

/** The service takes only a small alphabet as ids. */
const outsideId = (id: string) => createHash('sha256').update(id).digest('hex')
const eventsOf = (grant: CalendarGrant) => `${calendars}/${encodeURIComponent(grant.calendarId)}/events`

export function outsideCalendar({ CALENDAR_CLIENT_ID, CALENDAR_CLIENT_SECRET }: Settings): OutsideCalendar {
  if (!CALENDAR_CLIENT_ID || !CALENDAR_CLIENT_SECRET) return withoutCalendar
  const client = { client_id: CALENDAR_CLIENT_ID, client_secret: CALENDAR_CLIENT_SECRET }

  function tokensFor(proof: Record<string, string>) {
    const body = new URLSearchParams({ ...client, ...proof })
    return askOutside<{ access_token: string; refresh_token?: string }>(
      'calendar',
      'https://oauth2.googleapis.com/token',
      { body, noneAt: [400] },
    )
  }

  async function headersFor(grant: CalendarGrant) {
    const tokens = await tokensFor({ grant_type: 'refresh_token', refresh_token: grant.refreshToken })
    if (!tokens) throw new CalendarLost('revoked')
    return bearer(tokens.access_token)
  }

  return {
    isConfigured: true,
    consentUrl(state, redirectUrl) {
      const offline = { response_type: 'code', access_type: 'offline', prompt: 'consent' }
      const query = new URLSearchParams({
        client_id: client.client_id,
        redirect_uri: redirectUrl,
        scope,
        state,
        ...offline,
      })
      return `https://accounts.google.com/o/oauth2/v2/auth?${query}`
    },
    async exchangeCode(code, redirectUrl) {
      const tokens = await tokensFor({ grant_type: 'authorization_code', code, redirect_uri: redirectUrl })
      const headers = bearer(tokens?.access_token)
      const person = await askOutside<{ email: string }>(
        'calendar',
        'https://openidconnect.googleapis.com/v1/userinfo',
        { headers },
      )
      const ours = { headers, body: { summary: 'KELVO' }, noneAt: [403] }
      const calendar = await askOutside<{ id: string }>('calendar', calendars, ours)
      // The consent page lets a person sign in and yet leave the calendar unticked.
      if (!calendar) throw new CalendarLost('revoked')
      if (!tokens?.refresh_token || !person) throw new ProviderFailure('calendar: incomplete grant')
      return { refreshToken: tokens.refresh_token, calendarId: calendar.id, email: person.email }
    },
    async upsert(grant, { id, title, description, location, start, end, timeZone }) {
      const moment = (local: string) => (local.includes('T') ? { dateTime: local, timeZone } : { date: local })
      const body = {
        id: outsideId(id),
        summary: title,
        description,
        location,
        start: moment(start),
        end: moment(end),
        status: 'confirmed',
      }
      const headers = await headersFor(grant)
      const replaced = await askOutside('calendar', `${eventsOf(grant)}/${body.id}`, {
        method: 'PUT',
        headers,
        body,
        noneAt: [404],
      })
      const stored = replaced ?? (await askOutside('calendar', eventsOf(grant), { headers, body, noneAt: [404, 410] }))
      if (!stored) throw new CalendarLost('deleted')
    },
    async remove(grant, eventId) {
      const request = { method: 'DELETE', headers: await headersFor(grant), noneAt: [404, 410] }
      await askOutside('calendar', `${eventsOf(grant)}/${outsideId(eventId)}`, request)
    },
    async revoke(grant) {
      const body = new URLSearchParams({ token: grant.refreshToken })
      await askOutside('calendar', 'https://oauth2.googleapis.com/revoke', { body, noneAt: [400] })
    },
  }
}
