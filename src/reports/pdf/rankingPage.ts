import type { AgentRow } from '../centre/reportFigures'
import { contactColor, type DrawPage, levelColor, liczbaPdf, titleBlock } from './pdfReport'
import { type PdfColor, skrocTekstPdf } from './PdfSheet'

const columns = [10, 19, 59, 76, 98, 118, 148, 174, 190, 226, 262]
const [place, name, leads, work, meetings, contact, closing, sales, premium, active, dormant] = columns
const placeColors: PdfColor[] = ['amber', 'muted', 'orange']
const mostRows = 11
const rowHeight = 12

export const stronaRankinguPdf: DrawPage = (sheet, { figures: { agents, team, stats }, texts }) => {
  const amount = (value: number) => liczbaPdf(value, texts)
  titleBlock(sheet, texts.p2Title, texts.p2Subtitle)

  sheet.rect(10, 42, 277, 7, 'black', 2)
  for (const [index, header] of texts.cols.entries()) {
    sheet.text(header, columns[index] + 1, 47, { size: 5.5, bold: true, color: 'light' })
  }

  const rows = agents.slice(0, mostRows)
  for (const [index, agent] of rows.entries()) {
    const top = 50 + rowHeight * index
    const at = (x: number, value: unknown, color: PdfColor = 'black', size = 7, bold = true) =>
      sheet.text(value, x + 1, top + 7, { size, bold, color })

    sheet.rect(10, top, 277, rowHeight - 1, index % 2 === 0 ? 'bg' : 'white')
    at(place, index < 3 ? `${index + 1}.` : index + 1, placeColors[index] ?? 'muted')
    at(name, skrocTekstPdf(nameOf(agent), 16))
    at(leads, agent.activeLeads, 'black', 7, false)
    at(work, agent.calls, 'emerald', 6.5, false)
    at(83, '/', 'muted', 6.5, false)
    at(87, agent.emails, 'blue', 6.5, false)
    at(meetings, agent.meetingsHeld, 'emerald', 6.5, false)
    at(104, '/', 'muted', 6.5, false)
    at(108, agent.meetingsFailed, 'red', 6.5, false)
    if (agent.contact === null) at(contact, '-', 'light', 6, false)
    else {
      const color = contactColor(agent.contact)
      sheet.text(`${agent.contact}%`, contact + 1, top + 6, { size: 7, bold: true, color })
      sheet.bar(contact + 1, top + 7, 24, 2.5, agent.contact, 100, color)
    }
    const color = levelColor(agent.closing, 30, 15)
    sheet.text(`${agent.closing}%`, closing + 1, top + 6, { size: 7, bold: true, color })
    sheet.bar(closing + 1, top + 7, 20, 2.5, agent.closing, 100, color)
    at(sales, agent.sales)
    at(premium, amount(agent.premium), 'black', 6.5)
    at(active, amount(agent.confirmedPremium), 'emerald', 6.5)
    at(dormant, agent.hibernatedPipeline ? amount(agent.hibernatedPipeline) : '-', 'muted', 6.5, false)
  }

  const top = 50 + rowHeight * rows.length
  const total = (x: number, value: unknown, color: PdfColor = 'white', bold = true) =>
    sheet.text(value, x + 1, top + 6.5, { size: 7, bold, color })
  sheet.rect(10, top, 277, 10, 'dark', 2)
  total(name, texts.teamTotal)
  total(leads, team.activeLeads)
  total(work, `${team.calls}/${team.emails}`)
  total(meetings, `${team.meetingsHeld}/${team.meetingsFailed}`)
  total(sales, team.sales)
  total(premium, amount(team.premium), 'emerald')
  total(active, amount(stats.confirmedPremium), 'emerald')
  total(dormant, amount(team.hibernatedPipeline), 'muted', false)
}

function nameOf({ name: given, email }: AgentRow): string {
  return given === email ? email.split('@')[0] : given
}
