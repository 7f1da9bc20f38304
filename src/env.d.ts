/// <reference types="vite/client" />

interface ImportMetaEnv {
  /**
   * Each entry is optional text: unset it is `undefined`, and numbers or lists have to be parsed
   * by whoever reads them. Vite writes `VITE_` values into the client code at build time, so a
   * change needs a new build. The interface merges with Vite's own because this file has no import
   * or export; adding one would make it a module and end that.
   */
  readonly VITE_API_HOST?: string
  readonly VITE_STATIC_HOST?: string
  readonly VITE_COS_HOST?: string
  readonly VITE_SITE_HOST?: string
  readonly VITE_SPEECH_HOST?: string
  readonly VITE_LOG_HOST?: string
  readonly VITE_SIGN_SECRET?: string
  readonly VITE_UPLOAD_ADDRESS?: string
  readonly VITE_APP_STORE_ID?: string
  readonly VITE_BUNDLE_ID?: string
  readonly VITE_APP_STORE_LOOKUP?: string
  readonly VITE_APP_STORE_PAGE?: string
  readonly VITE_DOWNLOAD_DOMAINS?: string
  readonly VITE_SIBLING_APP_ID?: string
  readonly VITE_SIBLING_EVENT?: string
  readonly VITE_AVATAR_HOST_MARKER?: string
  readonly VITE_DEFAULT_AVATAR_MARKER?: string
  readonly VITE_SERVICE_ARTICLE?: string
  readonly VITE_MINI_PROGRAMS?: string
  readonly VITE_SHARE_PAGE?: string
  readonly VITE_SHARE_LINK_PAGE?: string
  readonly VITE_SERVICE_CHAT?: string
  readonly VITE_SERVICE_CORP?: string
  readonly VITE_OFFICIAL_ACCOUNT?: string
  readonly VITE_GROUP_LINK_BASE?: string
  readonly VITE_PUBLIC_PLATFORM_HOST?: string
  readonly VITE_REPORT_ACCOUNT?: string
  readonly VITE_WELFARE_ARTICLE?: string
  readonly VITE_APP_TILES?: string
  readonly VITE_POSTER_CODE?: string
  readonly VITE_SHARED_PICTURES?: string
  readonly VITE_WINTER_PLAN?: string
  readonly VITE_SUMMER_PLAN?: string
  readonly VITE_FINAL_PLAN?: string
}
