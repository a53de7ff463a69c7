/*
 * Defines which fields a card has and how each is checked. `cardFields` is the single source:
 * input is checked against it and the type `Written` is derived from it, so a new field also needs
 * a value in the `blank` card. Long texts are one string of lines, where a line that is the path
 * of an upload counts as media.
 */
import { Refusal } from '../base/answers'
import { type Check, listOf, Malformed, name, text, upTo, whole } from '../base/checks'
import { ownPicture, uploadPath } from '../base/ownPicture'
import { postMedia } from '../postMedia'

/** An id never changes its meaning. */
export const roles = [
  '创业者',
  '企业管理',
  '自由职业',
  '设计与创作',
  '技术研发',
  '市场与销售',
  '教育与学术',
  '手艺与服务',
  '投资与金融',
  '学生',
  '其他',
].map((roleName, i) => ({ id: i + 1, roleName }))

/** Between the lines of a long text. */
const SEPARATOR = '\\n'

/**
 * Splits at a backslash followed by the letter n, two characters, not at a real line break. An
 * empty text gives one empty line, so callers filter.
 */
export const linesOf = (field: string) => field.split(SEPARATOR)

/** Whether a line is a picture or a film: those come from our uploads alone, everything else is text. */
export const isMedia = (line: string) => !!uploadPath(line.trim())

/**
 * The limit covers the whole text before splitting. Media lines are replaced by the path that
 * uploadPath returns; other lines keep their spaces.
 */
const rich: Check<string> = (value) =>
  linesOf(upTo(30_000)(value))
    .map((line) => uploadPath(line.trim()) || line)
    .join(SEPARATOR)

/**
 * Puts a refusal with its own words before another check when the text is blank. The value is
 * passed on untrimmed.
 */
const must =
  <T>(check: Check<T>, words: string): Check<T> =>
  (value) => {
    if (!text(value).trim()) throw new Refusal(400, words)
    return check(value)
  }

const role: Check<number> = (value) => {
  const id = whole(value)
  if (!roles.some((one) => one.id === id)) throw new Refusal(400, '请选择角色')
  return id
}

const platforms: Check<Record<string, string>> = (value) => {
  // Object.entries would take a string apart into letters: "ab" would become the links 0: a and 1:
  // b. A missing value gives no links.
  if (typeof value === 'string') throw new Malformed()
  const links = Object.entries(Object(value))
  if (links.length > 30) throw new Malformed()
  return Object.fromEntries(links.map(([key, link]) => [upTo(30)(key), upTo(100)(link)]))
}

interface NamedGroup {
  groupType: number
  groupId: string
  groupName: string
  avatar: string
  qrcode: string
  description: string
}

const group: Check<NamedGroup> = (value) => {
  const { groupType, groupId, groupName, avatar, qrcode, description } = Object(value)
  const known = { groupType: whole(groupType), groupId: must(upTo(100), '请填写社群号')(groupId) }
  // The app's own groups keep no texts from the request, since groupsShown reads their present
  // name and picture.
  if (known.groupType === 1) return { ...known, groupName: '', avatar: '', qrcode: '', description: '' }
  if (known.groupType !== 2) throw new Malformed()
  return {
    ...known,
    groupName: must(name(50), '请填写群名称')(groupName),
    avatar: ownPicture(avatar),
    qrcode: must(ownPicture, '请上传群二维码')(qrcode),
    description: upTo(20)(description),
  }
}

const groups: Check<NamedGroup[]> = (value) => {
  const named = listOf(group)(value ?? [])
  // Nine in all, inner and outer groups together.
  if (named.length > 9) throw new Refusal(400, '最多只能添加9个社群')
  return named
}

export const cardFields = {
  name: must(name(30), '请填写姓名'),
  city: upTo(50),
  company: upTo(100),
  roleId: role,
  introduction: must(name(50), '请用一句话介绍自己'),
  description: rich,
  advantage: rich,
  defect: rich,
  income: upTo(50),
  url: postMedia,
  phone: upTo(30),
  wechatId: upTo(50),
  platformIndex: platforms,
  groups,
}

/** What somebody has written on a card. */
export type Written = { [Name in keyof typeof cardFields]: ReturnType<(typeof cardFields)[Name]> }
