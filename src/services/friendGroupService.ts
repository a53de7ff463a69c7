import { Config } from '@/base/config'
import { logAt } from '@/base/log'
import { session } from '@/base/session'
import { answerOf, cvk, type UserInfo } from '@/cvk'

/** Holds whoever is in no other group; it always exists and is never stored in the list. */
export const DEFAULT_GROUP_NAME = '默认分组'
const USER_SETTING_SCOPE = 'friendGroup'
export const USER_SETTING_KEY = 'groups'
const FRIEND = 'friend_group_'

type Success = () => void
type Failure = (error: unknown) => void
type Write = (key: string, value: string) => Promise<void>
/** Makes the new list from the one before. */
type Change = (names: string[]) => string[]

const parsed = (): string[] => JSON.parse(cvk.getUserSetting(USER_SETTING_SCOPE, USER_SETTING_KEY) || '[]')

function storedNames(): string[] {
  try {
    return parsed()
  } catch (error) {
    logAt('error', __AT__, '解析好友分组信息失败', error)
    return []
  }
}

let last: Promise<void> = Promise.resolve()
/** changes of the list that aren't stored yet, the oldest first */
let coming: Change[] = []
/** renames that failed halfway: the new name is listed already, and they can be gone on with */
let halfDone = new Map<string, string>()

session.attach({
  end() {
    last = Promise.resolve()
    coming = []
    halfDone = new Map()
  },
})

/** The list as it will be when everything is stored. */
const comingNames = () => coming.reduce((names, change) => change(names), storedNames())

/** Does one thing after the other; what is left of it when the user signs out is left alone. */
function inTurn(work: (write: Write) => Promise<unknown>, success?: Success, failure?: Failure) {
  const { signal } = session
  const write: Write = (key, value) => {
    signal.throwIfAborted()
    return answerOf((done, failed) => cvk.setUserSetting(USER_SETTING_SCOPE, key, value, done, failed))
  }
  const turn = last.then(async () => void (await work(write)))
  last = turn.catch(() => {})
  turn.then(success, (error) => {
    logAt('error', __AT__, '好友分组没有改成', error)
    failure?.(error)
  })
}

function changeNames(
  change: Change,
  work: (write: Write) => Promise<unknown>,
  success?: Success,
  failure?: Failure,
) {
  coming.push(change)
  const stored = (then?: Function) => (error?: unknown) => {
    coming = coming.filter((other) => other !== change)
    then?.(error)
  }
  inTurn(work, stored(success), stored(failure))
}

const writeNames = (write: Write, change: Change) =>
  write(USER_SETTING_KEY, JSON.stringify([...new Set(change(storedNames()))]))

/** Also those who aren't friends yet: they come into their group when they say yes. */
const movePeople = (write: Write, from: string, to: string) =>
  Promise.all(
    cvk
      .getUserSettings(USER_SETTING_SCOPE)
      .filter(({ key, value }) => key.startsWith(FRIEND) && value === from)
      .map(({ key }) => write(key, to)),
  )

const isOwn = (name: string) => !!name && name !== DEFAULT_GROUP_NAME

/** All groups in their order, the default one first. */
export const getFriendGroupNames = () => [DEFAULT_GROUP_NAME, ...storedNames().filter(isOwn)]

/** The answer of a change of the groups; one that is refused at once fails too. */
export const friendGroupChange = (change: (done: Success, failed: Failure) => boolean) =>
  new Promise<void>((done, failed) => void (change(done, failed) || failed(new Error('refused'))))

/** Everybody by group; whose group isn't listed is in the default one. */
export function getFriendGroups(): Map<string, UserInfo[]> {
  const groups = new Map<string, UserInfo[]>(getFriendGroupNames().map((name) => [name, []]))
  const settings = cvk.getUserSettings(USER_SETTING_SCOPE).map(({ key, value }) => [key, value] as const)
  const groupOf = new Map(settings)
  const friends = cvk.getMyFriendList(true).filter((id) => id !== Config.FILE_HELPER_ID)
  for (const friend of cvk.getUserInfos(friends)) {
    const group = groups.get(groupOf.get(FRIEND + friend.uid) ?? '') ?? groups.get(DEFAULT_GROUP_NAME)!
    group.push(friend)
  }
  return groups
}

export function getFriendGroup(userId: string) {
  const name = cvk.getUserSetting(USER_SETTING_SCOPE, FRIEND + userId)
  return getFriendGroupNames().includes(name) ? name : DEFAULT_GROUP_NAME
}

/** What is wrong with a name for a new group. */
export const groupNameProblem = (name: string) =>
  !name ? '分组名称不能为空' : getFriendGroupNames().includes(name) ? '分组名称已存在' : undefined

// What follows answers false when nothing will be written; else exactly one of the callbacks comes later.

export function changeFriendGroup(userId: string, name: string, success?: Success, failure?: Failure) {
  if (!userId) return false
  inTurn((write) => write(FRIEND + userId, name), success, failure)
  return true
}

export function createFriendGroup(name: string, success?: Success, failure?: Failure) {
  if (!isOwn(name) || comingNames().includes(name)) return false
  const add: Change = (names) => [...names, name]
  changeNames(add, (write) => writeNames(write, add), success, failure)
  return true
}

/** Its people go to the default group. */
export function deleteFriendGroup(name: string, success?: Success, failure?: Failure) {
  try {
    parsed()
    if (!isOwn(name)) throw new Error('不能删除默认分组')
    if (!comingNames().includes(name)) throw new Error('分组不存在')
  } catch (error) {
    failure?.(error)
    return false
  }
  const drop: Change = (names) => names.filter((other) => other !== name)
  let isGone = false
  const gone = async (write: Write) => {
    await writeNames(write, drop)
    isGone = true
  }
  changeNames(drop, gone, success, failure)
  inTurn(async (write) => isGone && movePeople(write, name, DEFAULT_GROUP_NAME))
  return true
}

/** Lists the new name beside the old one until everybody has moved: a failure loses nobody. */
export function renameFriendGroup(from: string, to: string, success?: Success, failure?: Failure) {
  const names = comingNames()
  const goesOn = halfDone.get(from) === to
  if (!isOwn(from) || !isOwn(to) || !names.includes(from) || (names.includes(to) && !goesOn)) return false
  const rename: Change = (list) => list.map((name) => (name === from ? to : name))
  const work = async (write: Write) => {
    await writeNames(write, (list) => list.flatMap((name) => (name === from ? [to, from] : [name])))
    halfDone.set(from, to)
    await movePeople(write, from, to)
    await writeNames(write, (list) => list.filter((name) => name !== from))
    halfDone.delete(from)
  }
  changeNames(rename, work, success, failure)
  return true
}
