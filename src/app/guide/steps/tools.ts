import { portfolioAnchors } from '@/portfolio/portfolioAnchors'
import { reportsAnchors } from '@/reports/reportsAnchors'
import type { GuideStep } from '../guideStep'

const section = 'sek.guideSteps.toolsSection'

export const tools: GuideStep[] = [
  {
    file: 'guide-portfolio.mp4',
    section,
    menuLabel: 'sek.guideSteps.portfolio',
    caption: 'sek.guideSteps.portfolioCaption',
    dur: 9,
    nav: 'portfolio',
    highlights: [
      { from: 0, to: 4, targetId: 'portfolio' },
      { from: 4, targetId: portfolioAnchors.types },
    ],
  },
  {
    file: 'guide-reports.mp4',
    section,
    menuLabel: 'sek.guideSteps.reports',
    caption: 'sek.guideSteps.reportsCaption',
    dur: 9,
    nav: 'reports',
    targetId: reportsAnchors.figures,
  },
  {
    file: 'guide-terms.mp4',
    section,
    menuLabel: 'sek.guideSteps.terms',
    caption: 'sek.guideSteps.termsCaption',
    dur: 9,
    nav: 'owu_analyzer',
    targetId: 'owu_analyzer',
  },
  {
    file: 'guide-trainer.mp4',
    section,
    menuLabel: 'sek.guideSteps.trainer',
    caption: 'sek.guideSteps.trainerCaption',
    dur: 9,
    nav: 'trener_ai',
    targetId: 'trener_ai',
  },
  {
    file: 'guide-exchange.mp4',
    section,
    menuLabel: 'sek.guideSteps.exchange',
    caption: 'sek.guideSteps.exchangeCaption',
    dur: 9,
    nav: 'lead_market',
    targetId: 'lead_market',
  },
  {
    file: 'guide-referrers.mp4',
    section,
    menuLabel: 'nav.referrals',
    caption: 'sek.guideSteps.referrersCaption',
    dur: 9,
    targetId: 'polecajacy',
  },
  {
    file: 'guide-email-studio.mp4',
    section,
    menuLabel: 'nav.emailStudio',
    caption: 'sek.guideSteps.emailStudioCaption',
    dur: 9,
    targetId: 'email_studio',
  },
  {
    file: 'guide-diagrams.mp4',
    section,
    menuLabel: 'diagramEditor.title',
    caption: 'sek.guideSteps.diagramsCaption',
    dur: 9,
    targetId: 'diagram_editor',
  },
  {
    file: 'guide-messenger.mp4',
    section,
    menuLabel: 'sek.guideSteps.messenger',
    caption: 'sek.guideSteps.messengerCaption',
    dur: 9,
    targetId: 'guide-komunikator',
  },
]
