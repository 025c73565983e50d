// What fails in WebKit alone, the engine of Safari and of every browser on an iPhone.
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { By, Key, until, type WebDriver } from 'selenium-webdriver'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { leadPath, storagePath } from '@/core/database/paths'
import { noOfficeId } from '@/core/people/roles'
import { dzisIso } from '@/core/time/today'
import { fileAddress } from '@server/files/fileAddress'
import { startTestServer, type TestServer } from '@server/testing/startTestServer'
import { hasWebKit } from '../../scripts/install.js'
import { textPdf } from '../portfolio/pdfs'
import { clientOf } from '../support/leadScreens'
import { closeWebKit, openWebKit } from '../support/openWebKit'

const password = 'Dobre-haslo-1'
const patienceMs = 30_000
const isHere = hasWebKit()
if (!isHere) console.log('Passed over, since WebKitWebDriver or Xvfb is not installed here.')

describe.skipIf(!isHere)('in WebKit', () => {
  let server: TestServer
  let page: WebDriver

  const find = (selector: string) => page.wait(until.elementLocated(By.css(selector)), patienceMs)
  const button = (name: string) => By.xpath(`//button[contains(., "${name}")]`)
  /** As soon as it is there and nothing lies over it. */
  function press(what: By) {
    const click = async () => {
      await page.findElement(what).click()
      return true
    }
    return page.wait(() => click().catch(() => false), patienceMs, `${what} can't be pressed.`)
  }

  beforeAll(async () => {
    server = await startTestServer({ clientFolder: `${process.env.TEST_BUILD_DIR}/client` })
    const anna = await server.addPerson('anna', { orgId: noOfficeId, hologramGuideOptOut: true }, password)
    const meetings = [{ id: 'talk', date: dzisIso(), time: '12:00', topic: 'Spotkanie' }]
    await server.documents.set(leadPath('jan'), { ...clientOf(anna), orgId: noOfficeId, name: 'Jan Sobol', meetings })

    page = await openWebKit()
    // In a narrower window the week's entries would be as wide as a day's.
    await page.manage().window().setRect({ x: 0, y: 0, width: 1440, height: 900 })
    await page.get(`${server.url}/health`)
    await page.executeScript(() => {
      localStorage.setItem('kelvo_language', 'pl')
      localStorage.setItem('kelvo_onboarding_dismissed', 'true')
      localStorage.setItem('lastBriefingDate', new Date().toDateString())
    })
    await page.get(server.url)
    await find('input[type=email]').sendKeys(anna.email)
    await find('input[type=password]').sendKeys(password, Key.ENTER)
    await find('#calendar')
  })
  afterAll(async () => {
    closeWebKit()
    await server.close()
  })

  test('the week still shows its clients after a look at a single day', async () => {
    await press(By.id('calendar'))
    await press(button('Dzień'))
    await press(button('Tydz'))
    await expect.poll(() => find('main article strong').isDisplayed()).toBe(true)
  })

  test('the text of a PDF is read', async () => {
    const folder = mkdtempSync(join(tmpdir(), 'kelvo-'))
    const path = join(folder, 'umowa.pdf')
    writeFileSync(path, await textPdf())
    await press(By.id('polecajacy'))
    await press(button('Twoja umowa z Polecającym'))
    await find('main input[type=file]').sendKeys(path)
    await expect.poll(() => find('main textarea').getProperty('value')).toContain('Skoda Octavia')
    rmSync(folder, { recursive: true })
  })

  test('a stored PDF is shown', async () => {
    const file = await server.files.save(storagePath('policies', 'jan', 'polisa.pdf'), await textPdf())
    await page.get(fileAddress(server.settings, file))
    await page.switchTo().frame(0)
    await expect.poll(() => find('.textLayer').getText()).toContain('Skoda Octavia')
  })
})
