/*
 * Opens the groups of `squareGroups`, fills them with neighbours, and then adds two requests to
 * join and the titles in one walking group. The neighbours become users first, as they are the
 * ones who fill the groups. The group `hike` isn't opened under that id here, so it has to exist
 * before.
 */
import { first } from '../base/sql'
import type { Context } from '../context'
import { setFee } from '../groups'
import { addIdentity, carry } from '../groups/identities'
import { openGroup } from '../groups/openGroup'
import { Entry } from '../im/entries'
import { askToJoin, setEntry } from '../im/joining'
import { placesAround } from '../places/places'
import { drawEmblem } from './emblems'
import { neighbours } from './neighbours'
import { addPeople } from './people'
import { addPicture } from './pictures'
import { timeOf } from './replay'
import { squareGroups } from './squareGroups'

const BEIJING = { longitude: 116.4, latitude: 39.91 }

/** What people who walk together call each other. */
const walkers = { 领队: ['zhou'], 摄影: ['chen'], 收队: ['su'] }

/** Groups that anybody can find, and who else is in them. */
export function addSquare(ctx: Context) {
  const { db, im } = ctx
  addPeople(ctx, neighbours)
  squareGroups.forEach((group, i) => {
    const { name, owner, size, manager, fee, isGuarded, at, ages = [] } = group
    // Two days between one group and the next: the first was opened 90 days ago, the second 88.
    const time = timeOf(90 - 2 * i, '10:05')
    // Without coordinates of its own, a group takes the first place found by that name around the
    // centre, so the search must find one.
    const place = at
      ? { name: group.place, longitude: at[0], latitude: at[1] }
      : placesAround(BEIJING, group.place, 3000)[0]!
    const gid = openGroup(
      ctx,
      owner,
      {
        name,
        avatar: addPicture(ctx, `square-${i + 1}.svg`, drawEmblem(group.emblem, group.colours)),
        description: group.description ?? '',
        categoryId: group.about,
        longitude: place.longitude,
        latitude: place.latitude,
        location: place.name,
        minAge: ages[0] ?? null,
        maxAge: ages[1] ?? null,
        tags: group.tags ?? '',
        searchable: true,
      },
      time,
    )
    // Starts five neighbours further on for each group, so that they don't all begin with the same
    // people: the first with `n1`, the second with `n6`.
    const around = neighbours.map((_, n) => neighbours[(n + 5 * i) % neighbours.length]!.id)
    // The owner is taken out before cutting, as one of the places in `size` is the owner's.
    const others = around.filter((id) => id !== owner).slice(0, size - 1)
    im.act(owner, time).addMembers(gid, manager ? [manager, ...others] : others, '')
    if (manager) im.act(owner, time).setGroupManager(gid, true, [manager])
    // The price is stored in hundredths: a fee of 5 becomes 500.
    if (fee) setFee(db, gid, { price: fee[0] * 100, duration: fee[1] })
    if (isGuarded) setEntry(db, gid, Entry.ByApproval)
  })

  // Found by its name, since ids are given out on opening. Renaming the group in `squareGroups`
  // means changing it here too.
  const drawing = first<{ target: string }>(db, "SELECT target FROM grp WHERE name = '花与速写'")!.target
  const ask = (who: string, reason: string, time: number) =>
    im.perform(who, (act) => askToJoin(act, drawing, who, reason), time)
  ask('he', '我会一点版画，周一也休息', timeOf(1, '20:14'))
  ask('qiang', '申请加入群聊', timeOf(0, '00:03'))

  for (const [title, holders] of Object.entries(walkers)) {
    carry(ctx, 'gu', 'hike', holders, addIdentity(db, 'hike', title))
  }
}
