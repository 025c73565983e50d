import { type GuideSection, sectionsOf } from './guideStep'
import { clientCard } from './steps/clientCard'
import { clientList } from './steps/clientList'
import { firstSteps } from './steps/firstSteps'
import { settings } from './steps/settings'
import { tools } from './steps/tools'
import { workday } from './steps/workday'

export const guideStepTable = [firstSteps, clientCard, clientList, workday, tools, settings].flat()

export const guideSections = sectionsOf(guideStepTable)

export function guideSectionAt(index: number): GuideSection {
  return guideSections.find(({ from, to }) => from <= index && index <= to) ?? guideSections[0]
}
