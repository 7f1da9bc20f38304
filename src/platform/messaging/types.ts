export interface MessagingProvider {
  /** 'weixin', and for signing in also 'huawei' and 'apple'. */
  id: string
  /** False: the app behind it is not on this device. A missing flag counts as installed. */
  installed?: boolean
}

export interface AuthorizeRequest {
  provider: string
  /** Only the code is wanted: the server fetches the profile itself. */
  onlyAuthorize?: boolean
}

interface ChatMessage { provider: 'weixin', scene: 'WXSceneSession' }

export interface MiniProgramCard extends ChatMessage {
  type: 5
  title: string
  imageUrl: string
  miniProgram: {
    /** The mini program's user name, which begins with "gh_". */
    id: string
    /** Page path without a leading slash. */
    path: string
    type: 0
    webUrl: string
  }
}

export interface SharedImage extends ChatMessage { type: 2, imageUrl: string }

export type ShareMessage = MiniProgramCard | SharedImage

export interface MiniProgramLaunch {
  /** The mini program's user name, which begins with "gh_". */
  id: string
  /** What people call it. */
  name?: string
  /** Page path without a leading slash. */
  path: string
  /** 0 released, 1 in development, 2 on trial. */
  type: 0 | 1 | 2
}

export interface ServiceChat { corpId: string, url: string }

/**
 * The messaging app beside ours. Every failure arrives as `{ errMsg }`; one whose text holds "cancel" or "取消" is the
 * user's own. An operation may never be answered: the app's hide and show events tell that the user left and came back.
 */
export interface MessagingApp {
  loginProviders(): Promise<MessagingProvider[]>
  shareProviders(): Promise<MessagingProvider[]>
  authorize(request: AuthorizeRequest): Promise<{ code?: string }>
  share(message: ShareMessage): Promise<void>
  /** False when the package was built without the module that opens mini programs. */
  offersMiniPrograms(): boolean
  launchMiniProgram(launch: MiniProgramLaunch): Promise<void>
  openServiceChat(chat: ServiceChat): Promise<void>
}
