import type { Toggled } from '@/api'
import { errorText } from '@/base/errors'
import { toast } from '@/host'

type Field<Item, Value> = { [Name in keyof Item]: Item[Name] extends Value ? Name : never }[keyof Item]

interface Options<Item> {
  /** the item's fields that tell whether the user likes it, and how many do */
  on: Field<Item, boolean>
  count: Field<Item, number>
  /** changes nothing before the server has answered */
  wait?: boolean
}

/**
 * Likes a reactive item, or likes it no more; following works alike. A second tap while the first is under way counts
 * too: one request follows the other until the server says what the user sees.
 */
export function useLike<Item extends object>(
  send: (item: Item) => Promise<Toggled>,
  { on, count, wait = false }: Options<Item>,
) {
  const underWay = new Set<Item>()
  const read = (item: Item) => ({ on: item[on], count: item[count] }) as Toggled
  const show = (item: Item, now: Toggled) => Object.assign(item, { [on]: now.on, [count]: now.count })

  return async function like(item: Item) {
    let known = read(item)
    if (!wait) show(item, { on: !known.on, count: known.count + (known.on ? -1 : 1) })
    if (underWay.has(item)) return
    underWay.add(item)
    try {
      do known = await send(item)
      while (!wait && known.on !== item[on])
    } catch (error) {
      toast(errorText(error))
    }
    underWay.delete(item)
    show(item, known)
  }
}
