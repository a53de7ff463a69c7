import {
  DEFAULT_DEPARTMENT_PORTRAIT,
  DEFAULT_ORGANIZATION_PORTRAIT,
  DEFAULT_PORTRAIT,
  DEFAULT_THUMBNAIL,
  DEFAULT_VIDEO_POSTER,
} from './defaultImages'

interface IceServer {
  uri: string
  userName: string
  password: string
}

/** What the platform code is made of; the phone says it. */
interface Device {
  osName: string
  platform: string
  deviceType: string
}

/** What `settings.js`, beside `index.html`, gives: any field of `Config` can be set there without a new build. */
const given: Partial<Record<string, any>> = (globalThis as { __TESSALY__?: object }).__TESSALY__ ?? {}
const page = globalThis.location as Location | undefined
const origin = page?.host ? page.origin : 'http://localhost'

/** What the local server hands out, at whichever port. */
const LOCAL_FILE = /^http:\/\/([^/:]+)(?::\d+)?(\/(?:files|sticker|static|avatar)[/?].+)$/
/** This machine, and phones in its own network. */
const HOME = /^(?:localhost|127\.|10\.|192\.168\.|172\.(?:1[6-9]|2\d|3[01])\.)/

let readDevice = (): Device => ({ osName: '', platform: '', deviceType: '' })

/** The app's settings. A field made from others is made once, here, and doesn't follow their later changes. */
export class Config {
  static ENABLE_MULTI_CALL_AUTO_JOIN = true
  static ENABLE_PTT = false
  static ENABLE_VOIP = true

  static DEFAULT_PORTRAIT_URL = DEFAULT_PORTRAIT
  static DEFAULT_ORGANIZATION_PORTRAIT_URL = DEFAULT_ORGANIZATION_PORTRAIT
  static DEFAULT_DEPARTMENT_PORTRAIT_URL = DEFAULT_DEPARTMENT_PORTRAIT
  static DEFAULT_VIDEO_POSTER = DEFAULT_VIDEO_POSTER
  static DEFAULT_THUMBNAIL_URL = DEFAULT_THUMBNAIL

  /** Hosts without scheme or port. Without a `SERVER`, the page's own origin serves everything. */
  static SERVER: string = given.SERVER ?? ''
  static SERVER_IM: string = given.SERVER_IM ?? (Config.SERVER || new URL(origin).hostname)
  static SERVER_WS: string = given.SERVER_WS ?? Config.SERVER
  static APP_SERVER: string = given.APP_SERVER ?? (Config.SERVER ? `https://${Config.SERVER}:9500` : origin)
  /** What the addresses of uploaded files begin with. */
  static FILES: string = given.FILES ?? `${Config.APP_SERVER}/files/`
  static APP_WS_SERVER = Config.SERVER_WS
    ? `ws://${Config.SERVER_WS}:8888/`
    : `${origin.replace(/^http/, 'ws')}/receipts`
  static IM_SERVER_HOST = Config.SERVER_IM
  /** The organization directory is switched off while this is empty. */
  static ORGANIZATION_SERVER = ''
  /** Hosts of the web pages behind group, user and bar links. */
  static ADMIN_WEB_HOST = new URL(Config.APP_SERVER).host
  static WEB_HOST = new URL(Config.APP_SERVER).host
  static SHARE_URL = Config.APP_SERVER
  static WORKSPACE_URL = ''
  /** Web apps from these origins learn who the user is and can ask for contacts; nobody else's do. */
  static WORKSPACE_ORIGINS: string[] = []
  /** Addresses of outside services: shop, ai, video, game, community, activity, news. Those without one are hidden. */
  static SERVICE_URLS: Record<string, string> = {}
  static ASSET_SERVER = Config.APP_SERVER
  /** Draws maps and knows places; it adds the map service's key by itself. */
  static MAP_SERVER = Config.APP_SERVER
  /** Put in front of a voice message's remote address when it is played. */
  static AMR_TO_MP3_SERVER_ADDRESS = ''

  /** Where users reach the people behind the app. Those given here belong to nobody. */
  static SERVICE_PHONE = '400-000-0000'
  static SERVICE_MAIL = 'service@tessaly.example'

  static ICE_SERVERS: IceServer[] = []
  static WX_APP_ID = ''
  /** What the carrier's sign-in service knows this app by, for each system. Secret: never in the log. */
  static CARRIER_AUTH_INFO = { android: '', ios: '' }
  /** The store's names of the gold that it sells, by price in yuan. */
  static IAP_PRODUCT_IDS: Record<number, string> = {
    1: 'gold7',
    6: 'gold42',
    10: 'gold70',
    98: 'gold686',
    298: 'gold2086',
    518: 'gold3626',
  }
  static buglyId = ''

  static LANGUAGE = 'zh_CN'
  static FILE_HELPER_ID = 'cvk_file_transfer'
  static ASSIST_BOT_ID = 'AssistBot'
  /** Seconds after sending in which a recalled text can be edited again. */
  static RECALL_REEDIT_TIME_LIMIT = 60

  /** Platform code once the device is recognised, see `getCVKPlatform`. */
  static platform = -1

  static {
    Config.config(given)
  }

  /** Whether nobody stands behind a user: one can write to it, and nothing else. */
  static isHelper(userId: string) {
    return userId === Config.FILE_HELPER_ID || userId === Config.ASSIST_BOT_ID
  }

  static config(settings: Record<string, unknown>) {
    Object.assign(Config, settings)
  }

  static installDevice(read: () => Device) {
    readDevice = read
    Config.platform = -1
  }

  /** 1 iOS phone, 8 other iOS device, 2 Android phone, 9 other Android device, 0 not recognised. */
  static getCVKPlatform(): number {
    if (Config.platform > 0) return Config.platform
    const { osName, platform, deviceType } = readDevice()
    const is = (os: string) => osName === os || platform === os
    const phone = deviceType === 'phone'
    Config.platform = is('ios') ? (phone ? 1 : 8) : is('android') ? (phone ? 2 : 9) : 0
    return Config.platform
  }

  /**
   * Every remote address in a message passes here before it is kept. Old messages name the local server by the
   * address that it had when they were written.
   */
  static urlRedirect(url: string) {
    if (Config.APP_SERVER !== origin || url.startsWith(origin)) return url
    const [, host, path] = LOCAL_FILE.exec(url) ?? []
    return path && (host === page?.hostname || HOME.test(host!)) ? origin + path : url
  }

  static emojiBaseUrl() {
    return `${Config.ASSET_SERVER}/twemoji/assets/`
  }

  static stickerBaseUrl() {
    return `${Config.ASSET_SERVER}/sticker/`
  }
}
