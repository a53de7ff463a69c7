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

/** So many requests can a hasty finger bring about. */
const MOST = 5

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
    const wanted = !known.on
    if (!wait) show(item, { on: wanted, count: known.count + (wanted ? 1 : -1) })
    if (underWay.has(item)) return
    underWay.add(item)
    try {
      for (let sent = 0; sent < MOST && (!sent || known.on !== (wait ? wanted : item[on])); sent++) {
        known = await send(item)
      }
    } catch (error) {
      toast(errorText(error))
    }
    underWay.delete(item)
    show(item, known)
  }
}
