import type { GuideStep } from '../guideStep'

const section = 'sek.guideSteps.settingsSection'

export const settings: GuideStep[] = [
  {
    file: 'guide-personalise.mp4',
    section,
    menuLabel: 'sek.guideSteps.personalise',
    caption: 'sek.guideSteps.personaliseCaption',
    dur: 9,
    nav: 'settings',
    targetId: 'guide-ustawienia-personalizacja',
    timedActions: [{ at: 0, action: 'click:guide-ustawienia-personalizacja' }],
  },
  {
    file: 'guide-pay.mp4',
    section,
    menuLabel: 'sek.guideSteps.pay',
    caption: 'sek.guideSteps.payCaption',
    dur: 9,
    nav: 'settings',
    targetId: 'guide-ustawienia-wynagrodzenia',
    timedActions: [{ at: 0, action: 'click:guide-ustawienia-wynagrodzenia' }],
  },
  {
    file: 'guide-security.mp4',
    section,
    menuLabel: 'sek.guideSteps.security',
    caption: 'sek.guideSteps.securityCaption',
    dur: 10,
    nav: 'settings',
    targetId: 'guide-ustawienia-bezpieczenstwo',
    timedActions: [{ at: 0, action: 'click:guide-ustawienia-bezpieczenstwo' }],
  },
]
