import type { Documents } from '../database/contract'
import type { Settings } from '../settings'
import { aiModel } from './ai/aiModel'
import { notConfigured } from './askOutside'
import type { Providers } from './contract'
import { companyRegistry, geocoder, webSearch } from './lookups'
import { mailServer, pushGateway, smsGateway } from './messages'
import { localOutbox } from './outbox'
import { outsideCalendar } from './outsideCalendar'
import { speechToText } from './speech'
import { publicWeb } from './publicWeb'
import { standIns } from './standIns'

const nowhere = { send: notConfigured }

export function chooseProviders(settings: Settings, documents: Documents): Providers {
  const fallback = settings.OUTBOX === 'on' ? localOutbox(documents) : { email: nowhere, sms: nowhere, push: nowhere }
  return {
    web: publicWeb(),
    ai: aiModel(settings),
    speech: speechToText(settings),
    sms: smsGateway(settings) ?? fallback.sms,
    email: mailServer(settings) ?? fallback.email,
    push: pushGateway(settings) ?? fallback.push,
    registry: companyRegistry(settings),
    search: webSearch(settings),
    geocoder: geocoder(settings),
    calendar: outsideCalendar(settings),
    ...(settings.TEST_PROVIDERS && standIns),
  }
}
