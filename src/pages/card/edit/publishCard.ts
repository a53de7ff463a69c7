import type { BusinessCard, SentCard } from '@/api'
import { cardsApi } from '@/api/cards'
import { AppError } from '@/base/errors'
import { isGone } from '@/base/isGone'
import { logAt } from '@/base/log'
import { fieldOf, linesOf, mediaAt } from '@/components/cards/cardLines'
import { takeChanges } from '@/components/forms/useChanges'
import { uploadMedia } from '@/components/posts/uploadMedia'

/**
 * Sends a card with all its files, or fails with the card as it was; a second try sends only what isn't there yet.
 * `known`: what the server has of it. A card that was deleted meanwhile becomes a new one.
 */
export async function publishCard(card: BusinessCard, known: BusinessCard, groupId: string) {
  const sent = await uploaded(card)
  if (card.id && (await change(card, known))) return
  if (groupId) await cardsApi.publishCardIntoGroup({ gid: groupId, userCard: sent })
  else await cardsApi.saveCard(sent)
}

/** False for one that is gone. */
async function change({ id, platformIndex, ...card }: BusinessCard, known: BusinessCard) {
  const newest = await cardsApi.getCardDetail(id).catch((error) => {
    if (!isGone(error)) throw error
  })
  if (!newest) return false
  const links = Object.assign({}, newest.data.platformIndex, takeChanges(known.platformIndex, platformIndex))
  const changed = { ...newest.data, ...takeChanges(known, card), platformIndex: links }
  await cardsApi.modifyCard({ ...(await uploaded(changed)), id })
  return true
}

async function uploaded(card: BusinessCard): Promise<SentCard> {
  const failed: string[] = []
  /** What didn't get there is told by the part of the card to which it belongs. */
  async function part<T>(name: string, upload: () => Promise<T>) {
    try {
      return await upload()
    } catch (error) {
      logAt('warn', __AT__, '名片的文件没有上传:', error)
      failed.push(name)
    }
  }
  const [description, advantage, defect, url, groups] = await Promise.all([
    part('个人简介', () => field(card.description)),
    part('我的资源', () => field(card.advantage)),
    part('我的需求', () => field(card.defect)),
    part('风采展示', () => addresses(card.url)),
    part('社群', () => Promise.all(card.groups.map(sentGroup))),
  ])
  if (failed.length) throw new AppError(0, `${failed.join('、')}里有文件上传失败，请再试一次`)
  const { name, city, company, roleId, phone, wechatId, income, introduction, platformIndex } = card
  return {
    name,
    city,
    company,
    roleId: roleId ?? undefined,
    description: description!,
    advantage: advantage!,
    defect: defect!,
    url: url!,
    phone,
    wechatId,
    income,
    introduction,
    platformIndex,
    groups: groups!,
  }
}

/** Lines that name picked files, as the addresses that these got. */
const addresses = (lines: string[]) => uploadMedia(lines.flatMap((line) => mediaAt(line) ?? []))

async function field(text: string) {
  const lines = linesOf(text)
  const urls = await uploadMedia(lines.flatMap(({ media }) => media ?? []))
  return fieldOf(lines.map((line) => (line.media ? { media: { type: 'image', url: urls.shift()! } } : line)))
}

async function sentGroup(group: BusinessCard['groups'][number]) {
  if (group.groupType === 1) return { groupId: group.gid, groupType: 1 }
  const { gid, name, intro } = group
  const [avatar = ''] = await addresses([group.avatar])
  const [qrcode = ''] = await addresses([group.qrcode])
  return { groupType: 2, groupId: gid, groupName: name, avatar, qrcode, description: intro }
}
