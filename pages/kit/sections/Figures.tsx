/*
 * Puts the statistic tiles and charts on one screen, fed by constants instead of real figures. The
 * same premium series goes to both the mini chart and the bar chart, and one benchmark object goes
 * to both the bar and the difference label. No state is kept; the single clickable tile just
 * starts the shared delay.
 */
import { Phone } from 'lucide-react'
import { Card } from '@/ui/Card'
import { kolorRealizacjiCelu } from '@/ui/charts/chartColors'
import { MiniWykres } from '@/ui/charts/MiniWykres'
import { Pairs } from '@/ui/Pairs'
import { PasekBenchmarku } from '@/ui/charts/PasekBenchmarku'
import { PierscienWyniku } from '@/ui/charts/PierscienWyniku'
import { Progress } from '@/ui/Progress'
import { RoznicaBenchmarku } from '@/ui/charts/RoznicaBenchmarku'
import { StatGroup } from '@/ui/StatGroup'
import { StatTile } from '@/ui/StatTile'
import { TrendZmiany } from '@/ui/charts/TrendZmiany'
import { WykresSlupkowy } from '@/ui/charts/WykresSlupkowy'
import { WykresTygodni } from '@/ui/charts/WykresTygodni'
import { Row } from '../Row'
import { pretendToWork } from '../samples'

/**
 * Nine values that belong to the nine names in months by position, so both arrays must keep the
 * same length. The zero at place 4 falls on "maj" and shows how the charts treat an empty month.
 */
const premiums = [18, 24, 21, 30, 0, 27, 35, 33, 42]
const months = ['sty', 'lut', 'mar', 'kwi', 'maj', 'cze', 'lip', 'sie', 'wrz']
/**
 * The sample value of 26 lies below both limits: 4 under avg and 14 under good. Raising it past 30
 * or 40 would show the other cases.
 */
const answerRate = { good: 40, avg: 30, label: 'śr. biura' }

/**
 * The 81 of the goal tile is written three times, as text, as bar value and as the input for the
 * colour, and must be changed in all three places. The bar chart's formatter turns 42 into "42
 * tys.". In the rings, null stands for a missing score; React turns it into the key "null", so it
 * remains distinct from 82 and 34.
 */
export default function Figures() {
  return (
    <>
      <StatGroup>
        <StatTile label="Twój Lejek: W toku" value="184 320" unit="PLN" note="Suma składek rocznych">
          <TrendZmiany curr={184} prev={160} />
        </StatTile>
        <StatTile label="Zrealizowane" value="42 860" unit="PLN">
          <Pairs
            pairs={[
              ['Prognoza', '+ 9 400 PLN'],
              ['Cel', '81%'],
            ]}
          />
          <Progress className="mt-1.5" value={81} color={kolorRealizacjiCelu(81)} />
        </StatTile>
        <StatTile label="Odbiór telefonu" value="26%" icon={Phone}>
          <PasekBenchmarku value={26} bench={answerRate} />
          <RoznicaBenchmarku value={26} bench={answerRate} />
        </StatTile>
        <StatTile label="Zaległe kontakty" value={4} tone="danger" onClick={pretendToWork}>
          <MiniWykres dane={premiums} />
        </StatTile>
      </StatGroup>
      <div className="grid gap-3 @3xl/area:grid-cols-[2fr_1fr_auto]">
        <Card title="Składka zespołu">
          <WykresSlupkowy wys={120} dane={premiums} etykiety={months} format={(value) => `${value} tys.`} />
        </Card>
        <Card title="Tempo tygodniowe">
          <WykresTygodni data={[4, 9, 0, 6]} />
        </Card>
        <Card title="Zdrowie biura">
          <Row>
            {[82, 34, null].map((score) => (
              <PierscienWyniku key={score} score={score} />
            ))}
          </Row>
        </Card>
      </div>
    </>
  )
}
