import { menuCommands } from '../../menu/menuEntries'
import type { GuideStep } from '../guideStep'

const section = 'sek.guideSteps.workdaySection'

export const workday: GuideStep[] = [
  {
    file: 'guide-calendar.mp4',
    section,
    menuLabel: 'sek.guideSteps.calendar',
    caption: 'sek.guideSteps.calendarCaption',
    dur: 12,
    nav: 'calendar',
    targetId: 'calendar',
  },
  {
    file: 'guide-tasks.mp4',
    section,
    menuLabel: 'sek.guideSteps.tasks',
    caption: 'sek.guideSteps.tasksCaption',
    dur: 11,
    nav: 'tasks',
    targetId: 'tasks',
  },
  {
    file: 'guide-notes.mp4',
    section,
    menuLabel: 'sek.guideSteps.notes',
    caption: 'sek.guideSteps.notesCaption',
    dur: 9,
    nav: 'notes',
    targetId: 'notes',
  },
  {
    file: 'guide-email.mp4',
    section,
    menuLabel: 'sek.guideSteps.email',
    caption: 'sek.guideSteps.emailCaption',
    dur: 9,
    nav: 'notes',
    targetId: 'guide-redaguj-email',
  },
  {
    file: 'guide-voice.mp4',
    section,
    menuLabel: 'sek.guideSteps.voice',
    caption: 'sek.guideSteps.voiceCaption',
    dur: 10,
    targetId: 'guide-zrzut-mysli',
  },
  {
    file: 'guide-voice-window.mp4',
    section,
    menuLabel: 'sek.guideSteps.voiceWindow',
    caption: 'sek.guideSteps.voiceWindowCaption',
    dur: 11,
    timedActions: [{ at: 0, action: 'openQuickCapture' }],
  },
  {
    file: 'guide-coach.mp4',
    section,
    menuLabel: 'sek.guideSteps.coach',
    caption: 'sek.guideSteps.coachCaption',
    dur: 10,
    targetId: menuCommands.coach,
  },
]
