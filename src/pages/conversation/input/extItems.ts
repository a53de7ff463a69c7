import { callGroup, callUser } from '@/app/calls'
import { $eventBus, $pickUser } from '@/app/pageHelpers'
import { Config } from '@/base/config'
import { mayUse } from '@/components/chooseMedia'
import type { IconName } from '@/components/iconNames'
import { type Conversation, ConversationType, cvk } from '@/cvk'
import { capture, chooseAction, type PickedMedia, pickMedia, systemInfo, toast } from '@/host'
import { askBeforeMap } from '@/services/askForPosition'
import { store } from '@/store'

export interface ExtItem {
  title: string
  tag: string
  icon: IconName
  /** everywhere, unless it says so */
  isOffered?(conversation: Conversation): boolean
  run(conversation: Conversation): unknown
}

/** The panel's items, in their order. */
export const extItems: ExtItem[] = [
  { title: '相册', tag: 'image', icon: 'photo', run: showMediaPicker },
  { title: '拍摄', tag: 'shot', icon: 'camera', run: chooseShot },
  { title: '语音通话', tag: 'voip_a', icon: 'phone', isOffered: canCall, run: (chat) => voip(chat, true) },
  { title: '视频通话', tag: 'voip_v', icon: 'video', isOffered: canCall, run: (chat) => voip(chat, false) },
  { title: '文件', tag: 'file', icon: 'folder', run: chooseFile },
  { title: '位置', tag: 'location', icon: 'map-pin', run: sendPlace },
  { title: '名片', tag: 'userCard', icon: 'id', run: toggleUserCard },
  {
    title: '赞赏',
    tag: 'gift',
    icon: 'gift',
    isOffered: isWithSomebody,
    run: ({ target }) => $eventBus.$emit('openGiftPanel', target),
  },
]

function isWithSomebody({ type, target }: Conversation) {
  return type === ConversationType.Single && !Config.isHelper(target)
}

function canCall(conversation: Conversation) {
  return Config.ENABLE_VOIP && (conversation.type === ConversationType.Group || isWithSomebody(conversation))
}

const voip = ({ type, target }: Conversation, audioOnly: boolean) =>
  type === ConversationType.Group ? callGroup(target, audioOnly) : callUser(target, audioOnly)

const onIos = () => systemInfo().platform === 'ios'
const AT_ONCE = 20
/** in seconds */
const LONGEST_FILM = 300

const albums = [
  {
    title: '从相册选择图片',
    kinds: 'image',
    why: '需要您开启存储权限,以便为您提供从相册选择照片发送给好友的功能。',
  },
  {
    title: '从相册选择视频',
    kinds: 'video',
    why: '需要您开启存储权限,以便为您提供从相册选择视频发送给好友的功能。',
  },
] as const

async function showMediaPicker(conversation: Conversation) {
  const titles = albums.map(({ title }) => title)
  const album = albums[await chooseAction(titles, onIos() ? '选择媒体' : '')]
  if (!album) return
  const { kinds, why } = album
  if (!(await mayUse('album', kinds, why))) return
  const picked = await pickMedia({ count: AT_ONCE, kinds })
  const short = picked.filter(({ duration = 0 }) => Math.round(duration) <= LONGEST_FILM)
  if (short.length < picked.length) toast('从相册发送的视频最长 5 分钟，更长的请用“文件”发送')
  await sendAll(conversation, short)
}

const shots = [
  {
    title: '拍照',
    kinds: 'image',
    why: '用于拍摄照片发送给好友。我们不会将相机用于其他用途。',
  },
  {
    title: '录像',
    kinds: 'video',
    why: '用于拍摄视频发送给好友。我们不会将相机用于其他用途。',
  },
] as const

async function chooseShot(conversation: Conversation) {
  const titles = shots.map(({ title }) => title)
  const shot = shots[await chooseAction(titles, onIos() ? '选择拍摄类型' : '')]
  if (!shot) return
  if (!(await mayUse('camera', shot.kinds, shot.why))) return
  const taken = await capture({ kinds: shot.kinds })
  if (taken) await sendAll(conversation, [taken])
}

const CANCELLED = -1

function chooseFile(conversation: Conversation) {
  return cvk.chooseFile(
    '',
    (file) => void store.sendFile(conversation, file),
    (code) => code === CANCELLED || toast('选择文件失败'),
  )
}

async function sendPlace(conversation: Conversation) {
  if (await askBeforeMap()) await store.sendLocationMessage(conversation)
}

/** One after the other, so that they arrive as they were picked. */
async function sendAll(conversation: Conversation, files: PickedMedia[]) {
  for (const file of files) await store.sendFile(conversation, file)
}

function toggleUserCard(conversation: Conversation) {
  $pickUser({
    users: store.friendsToPick(),
    showCategoryLabel: false,
    successCB: ({ uid }) => void store.sendCardMessage(conversation, uid),
  })
}
