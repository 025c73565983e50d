/*
 * Points to the store pages of two authenticator apps, from one table that both layouts read. The
 * compact layout lists plain links, while the full one adds a QR code of each store address, so
 * that someone at a computer can open it on the phone, and the installation steps. An app is added
 * by extending apps, without touching the markup.
 */
import { classes } from '@/ui/classes'
import { useText } from '@/ui/useText'
import { QrImage } from './QrImage'

/**
 * The package name is appended to this prefix, and the numeric app id to the one for iPhone, so
 * both must end exactly where the identifier begins.
 */
const androidStore = 'https://play.google.com/store/apps/details?id='
const iphoneStore = 'https://apps.apple.com/app/id'

/**
 * The id serves as the React key, while system is the visible label and is not translated.
 */
const authenticatorLinksGoogle = [
  { id: 'gAndroid', system: 'Android', url: `${androidStore}com.google.android.apps.authenticator2` },
  { id: 'gIphone', system: 'iPhone', url: `${iphoneStore}388497605` },
]

const authenticatorLinksMicrosoft = [
  { id: 'mAndroid', system: 'Android', url: `${androidStore}com.azure.authenticator` },
  { id: 'mIphone', system: 'iPhone', url: `${iphoneStore}983156458` },
]

/**
 * Titles and steps are translation keys, and the title is also the React key, so it has to differ
 * between entries. isAdvised only changes the styling: bolder links in the compact list, accent
 * colours in the tiles.
 */
const apps = [
  { title: 'twoFactor.googleTytul', steps: 'twoFactor.googleKroki', links: authenticatorLinksGoogle, isAdvised: true },
  { title: 'twoFactor.microsoftTytul', steps: 'twoFactor.microsoftKroki', links: authenticatorLinksMicrosoft },
]

/**
 * With noopener the opened page gets no handle on this window, and noreferrer keeps the address of
 * this page from it.
 */
const newWindow = { target: '_blank', rel: 'noopener noreferrer' }

/** Which authenticator app to install. */
export function TwoFactorIntro({ kompakt = false }: { kompakt?: boolean }) {
  return kompakt ? <StoreLinks /> : <StoreTiles />
}

function StoreLinks() {
  const { t } = useText()
  return (
    <div className="flex flex-col gap-1.5 rounded-md bg-fill p-3 text-left text-sm">
      <h3 className="font-semibold">{t('twoFactor.step0Title')}</h3>
      {apps.map(({ title, links, isAdvised }) => (
        <p key={title} className="flex flex-wrap gap-x-3 text-soft">
          {t(title)}
          <span className="flex gap-3">
            {links.map(({ id, system, url }) => (
              <a key={id} href={url} {...newWindow} className={classes('link', isAdvised && 'font-semibold')}>
                {system}
              </a>
            ))}
          </span>
        </p>
      ))}
    </div>
  )
}

/**
 * The picture has an empty alt because the system name in the same link already labels it. No
 * fallback is given, so a code that cannot be drawn leaves an empty square above a link that still
 * works.
 */
function StoreTiles() {
  const { t } = useText()
  return (
    <div className="@container flex flex-col gap-3 text-sm">
      <div>
        <h3 className="font-semibold">{t('twoFactor.step0Title')}</h3>
        <p className="text-muted">{t('twoFactor.step0Desc')}</p>
      </div>
      <div className="grid gap-x-6 gap-y-4 @xl:grid-cols-2">
        {apps.map(({ title, steps, links, isAdvised }) => (
          <section key={title} className="flex flex-col gap-2">
            <h4 className="font-medium">{t(title)}</h4>
            <div className="grid max-w-92 grid-cols-2 gap-2">
              {links.map(({ id, system, url }) => (
                <a
                  key={id}
                  href={url}
                  {...newWindow}
                  className={classes(
                    'flex flex-col items-center gap-1.5 rounded-lg p-2 font-medium hover:underline',
                    isAdvised ? 'bg-accent-soft text-accent-text' : 'bg-fill text-soft',
                  )}
                >
                  <QrImage text={url} size={160} alt="" />
                  {system}
                </a>
              ))}
            </div>
            <p className="caption">{t(steps)}</p>
          </section>
        ))}
      </div>
      <p className="text-soft">{t('twoFactor.step0Hint')}</p>
    </div>
  )
}
