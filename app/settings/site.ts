/**
 * The settings of a build, such as its site and the device family that it's made for. Many come from the `VITE_…` variables
 * (see `README.md`).
 */

type Params = Record<string, unknown>
type Path = string | (() => string)

const env = import.meta.env
const device: 'android' | 'iphone' | 'ipad' = env.VITE_DEVICE || 'android'

// Without `VITE_SITE_HOST` the app talks to the server that delivered its page. In development that is the stand-in in
// `site/`.
const siteHost: string = env.VITE_SITE_HOST || globalThis.location?.origin || 'http://localhost'
const siteUrl = siteHost + '/'
/** The server runs on this computer, or in the local network, where phones reach it by its IP address. */
const isLocal = /^http:\/\/(?:localhost|[\d.]+)(?::|$)/.test(siteHost)
const chatHost: string = env.VITE_CHAT_HOST || (isLocal ? new URL(siteHost).hostname : '')

export const $site = {
  home: 'app/goals',
  siteHost,
  siteUrl,
  apiUrl: siteUrl + '?m=lite&name=api2&delay=0&module=vtmobile&request=',
  cometchatApiUrl: siteUrl + 'cometchat/cometchat_api.php?delay=0&q=',
  /** Which chat the app has: "chat", "cometchat", "vtchat", "" for none, or "auto" for the one that the site names. */
  chat: (env.VITE_CHAT as string | undefined) ?? 'auto',
  /**
   * The WebSocket address of the server for the chat "vtchat", or "" if the app doesn't have this chat. Only the connection
   * to a local server may be unencrypted, because the messages say who the member is.
   */
  vtchatWSUrl: chatHost && (isLocal ? 'ws://' : 'wss://') + chatHost,
  lang: {
    /** The language of the texts in the code. */
    def: 'en',
    /** The languages that members can choose from. For all but `def`, the site must have translations. */
    options: readLanguages((env.VITE_LANGUAGES as string | undefined) ?? (isLocal ? 'en=English,de=Deutsch' : '')),
  },
  /** True: the entries of the left menu come from the site, and not from the app's packages. */
  hasMenu: !!env.VITE_SITE_MENU,
  /** False: the app also loads the site's stylesheet, which overrides its own. */
  useLocalCss: !env.VITE_SITE_CSS,
  cssUrl: siteUrl + 'public/vozezezo/css/',
  theme: device,
  imgCacheSize: 50 * 1024 * 1024,
  imgTargetSize: 1280,
  cachedSettingInterval: 600_000,
  platform: device === 'android' ? 'android' : 'ios',
  googleApiKey: (env.VITE_MAP_KEY as string) || '',
  /**
   * Members' texts may show only these pages in an iframe. The addresses are written without "https://www.". Each has a
   * path, because other addresses of the same host can redirect anywhere.
   */
  players: [
    'youtube.com/embed/',
    'youtube-nocookie.com/embed/',
    'player.vimeo.com/video/',
    'dailymotion.com/embed/',
    'geo.dailymotion.com/player',
  ],
  /** Viewers of documents. They may also be shown in an iframe, but only in texts that may contain documents. */
  fileViewers: ['docs.google.com/gview', 'docs.google.com/viewer', 'view.officeapps.live.com/op/embed.aspx'],
  /** The address of the video about the weekly planner, or "" for none. */
  plannerVideo:
    (env.VITE_PLANNER_VIDEO as string | undefined) ??
    (isLocal ? '' : siteUrl + 'public/video/Aimwell-Weekly-Planner.mp4'),

  buildQueryString,

  getApiUrl(api: Path, params?: Params): string {
    return buildUrl($site.apiUrl, api, params)
  },

  getSiteUrl(path: string, params?: Params): string {
    return buildUrl($site.siteUrl, path, params)
  },

  getCometchatApiUrl(api: Path, params?: Params): string {
    return buildUrl($site.cometchatApiUrl, api, params)
  },
}

function readLanguages(text: string): { lang: string; name: string }[] {
  const parts = text.split(',').map(part => part.split('=').map(word => word.trim()))
  return parts.flatMap(([lang, name]) => (lang ? { lang, name: name || lang } : []))
}

/** Appends a path and parameters, as in "…&request=goal/add&id=7". An empty object still adds the "&". */
function buildUrl(base: string, path: Path, params?: Params): string {
  const url = base + (typeof path === 'function' ? path() : path)
  return params ? url + '&' + buildQueryString(params) : url
}

/** `{ a: { b: 1 }, ids: [4, 7] }` becomes `a[b]=1&ids[0]=4&ids[1]=7`. As in JSON, undefined fields are left out. */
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
