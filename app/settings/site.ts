/** Everything that ties a build to its site and to the device family it is made for. */

type Params = Record<string, unknown>
type Path = string | (() => string)

const env = import.meta.env
const device: 'android' | 'iphone' | 'ipad' = env.VITE_DEVICE || 'android'

// Without a configured site the app talks to the server that delivered its page, which in development is the stand-in.
const siteHost: string = env.VITE_SITE_HOST || globalThis.location?.origin || 'http://localhost'
const siteUrl = siteHost + '/'
/** A phone in the same network knows it by a number. */
const isLocal = /^http:\/\/(?:localhost|[\d.]+)(?::|$)/.test(siteHost)
const chatHost: string = env.VITE_CHAT_HOST || (isLocal ? new URL(siteHost).hostname : '')

export const $site = {
  home: 'app/goals',
  siteHost,
  siteUrl,
  apiUrl: siteUrl + '?m=lite&name=api2&delay=0&module=vtmobile&request=',
  cometchatApiUrl: siteUrl + 'cometchat/cometchat_api.php?delay=0&q=',
  /** Which chat runs: "chat", "cometchat", "vtchat", none, or "auto" for the one that the site names. */
  chat: (env.VITE_CHAT as string | undefined) ?? 'auto',
  /**
   * The server of "vtchat". Without one there is no such chat. What goes there says who the member is, so nobody may
   * read it on its way.
   */
  vtchatWSUrl: chatHost && (isLocal ? 'ws://' : 'wss://') + chatHost,
  lang: {
    /** That of the app's own texts. */
    def: 'en',
    /** What members can choose from. Of the others the site must have the phrases. */
    options: readLanguages((env.VITE_LANGUAGES as string | undefined) ?? (isLocal ? 'en=English,de=Deutsch' : '')),
  },
  /** The left menu holds what the site names. */
  hasMenu: !!env.VITE_SITE_MENU,
  /** False: the site's stylesheet comes after the app's own. */
  useLocalCss: !env.VITE_SITE_CSS,
  cssUrl: siteUrl + 'public/vozezezo/css/',
  theme: device,
  imgCacheSize: 50 * 1024 * 1024,
  imgTargetSize: 1280,
  cachedSettingInterval: 600_000,
  platform: device === 'android' ? 'android' : 'ios',
  googleApiKey: (env.VITE_MAP_KEY as string) || '',
  /** The only pages that members' texts may frame, without "https://www.". Each names a path, too: hosts also redirect. */
  players: [
    'youtube.com/embed/',
    'youtube-nocookie.com/embed/',
    'player.vimeo.com/video/',
    'dailymotion.com/embed/',
    'geo.dailymotion.com/player',
  ],
  /** What may be framed besides where documents are shown. */
  fileViewers: ['docs.google.com/gview', 'docs.google.com/viewer', 'view.officeapps.live.com/op/embed.aspx'],
  /** Where the site has it, unless the build says otherwise. */
  plannerVideo:
    (env.VITE_PLANNER_VIDEO as string | undefined) ??
    (isLocal ? '' : siteUrl + 'public/video/Aimwell-Weekly-Planner.mp4'),

  buildQueryString,

  getApiUrl(api: Path, params?: Params): string {
    return address($site.apiUrl, api, params)
  },

  getSiteUrl(path: string, params?: Params): string {
    return address($site.siteUrl, path, params)
  },

  getCometchatApiUrl(api: Path, params?: Params): string {
    return address($site.cometchatApiUrl, api, params)
  },
}

function readLanguages(text: string): { lang: string; name: string }[] {
  const parts = text.split(',').map(part => part.split('=').map(word => word.trim()))
  return parts.flatMap(([lang, name]) => (lang ? { lang, name: name || lang } : []))
}

/** Passing parameters at all, even none, puts the "&" behind the path. */
function address(base: string, path: Path, params?: Params): string {
  const url = base + (typeof path === 'function' ? path() : path)
  return params ? url + '&' + buildQueryString(params) : url
}

/** `{ a: { b: 1 }, ids: [4, 7] }` becomes `a[b]=1&ids[0]=4&ids[1]=7`. As in JSON, undefined means no such field. */
export function buildQueryString(obj: object, prefix?: string): string {
  return Object.entries(obj)
    .filter(([, value]) => value !== undefined)
    .map(([key, value]) => {
      const name = prefix ? `${prefix}[${key}]` : key
      return value !== null && typeof value === 'object'
        ? buildQueryString(value, name)
        : `${name}=${encodeURIComponent(String(value))}`
    })
    .join('&')
}
