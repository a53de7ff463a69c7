export { type Shelf, shelf } from './shelf'
export { appVisible, onAppHide, onAppShow } from './appLife'
export type { EventChannel, PageListeners } from './channel'
export { playSound, ring, vibrate } from './cues'
export { chooseAction, confirm, dismissQuestions, isLoading, showLoading, toast, waiting } from './dialogs'
export { appEvents, nativeEvents } from './events'
export { fetchOrSay } from './fetchOrSay'
export { deleteFile, fileBlob, fileUrl, forgetFiles, keepFile, pickFile } from './files'
export { type Answer, request, TransportError, uploadFile } from './http'
export { hasRealKeyboard, keyboard } from './keyboard'
export {
  capture,
  choosePlace,
  downloadFile,
  fetchMedia,
  getPosition,
  lookAtFile,
  openDocument,
  type PickedMedia,
  pickMedia,
  type Place,
  recordVoice,
  saveToAlbum,
  sendable,
  shrinkPicture,
  type Spot,
  smallCopy,
  thumbnailOf,
  type ViewedMedia,
  viewMedia,
  viewPlace,
  type VoiceRecording,
} from './media'
export { registerNativeModule, requireNativeModule } from './nativeModules'
export { network } from './network'
export { askForNotices, dismissAppNotices, mustAskForNotices, setBadge } from './notices'
export { notKept } from './notKept'
export type { Route, TitleButton } from './page'
export { preparePage } from './pageCode'
export {
  backCloses,
  offer,
  onAskUnsaved,
  onBackPress,
  onHide,
  onLoad,
  onPullDownRefresh,
  onReachBottom,
  onReturn,
  onShow,
  onTabTap,
  onTitleButtonTap,
  onUnload,
  openerChannel,
  ownPage,
  pageQuery,
  setPageTitle,
  setTitleButton,
  thisPage,
  useLeave,
  useOnTop,
} from './pageHooks'
export {
  goBack,
  openPage,
  pageStack,
  redirectTo,
  reLaunch,
  setTabBadge,
  switchTab,
  type Tab,
  visitPage,
} from './pages'
export { permissions } from './permissions'
export { hasImModule, notHere, onLocalServer, phoneId, pushClientId } from './phone'
export { openSocket, type PhoneSocket } from './socket'
export { systemInfo } from './system'
export { pageUrl, readUrl, webAddress } from './url'
