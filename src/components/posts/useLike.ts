import type { Toggled } from '@/api'
import { sayFailure } from '../sayFailure'

type Field<Item, Value> = { [Name in keyof Item]: Item[Name] extends Value ? Name : never }[keyof Item]

interface Fields<Item> extends Waiting {
  /** the item's fields that tell whether the user likes it, and how many do */
  on: Field<Item, boolean>
  count: Field<Item, number>
}

interface Waiting {
  /** changes nothing before the server has answered */
  wait?: boolean
}

interface Views<Item> extends Waiting {
  read: (item: Item) => Toggled
  show: (item: Item, now: Toggled) => void
}

/** So many requests can a hasty finger bring about. */
const MOST = 5

/** Likes a reactive item that has fields for it, or likes it no more; following works alike. */
export const useLike = <Item extends object>(
  send: (item: Item) => Promise<Toggled>,
  { on, count, wait }: Fields<Item>,
) =>
  useToggle(send, {
    wait,
    read: (item) => ({ on: item[on], count: item[count] }) as Toggled,
    show: (item, now) => Object.assign(item, { [on]: now.on, [count]: now.count }),
  })

/**
 * The same for whatever can tell and show how it stands. A second tap while the first is under way counts too: one
 * request follows the other until the server says what the user sees.
 */
export function useToggle<Item extends object>(
  send: (item: Item) => Promise<Toggled>,
  { read, show, wait = false }: Views<Item>,
) {
  const underWay = new Set<Item>()

  return async function like(item: Item) {
    let known = read(item)
    const wanted = !known.on
    if (!wait) show(item, { on: wanted, count: known.count + (wanted ? 1 : -1) })
    if (underWay.has(item)) return
    underWay.add(item)
    try {
      for (let sent = 0; sent < MOST && (!sent || known.on !== (wait ? wanted : read(item).on)); sent++) {
        known = await send(item)
      }
    } catch (error) {
      sayFailure(error, '操作失败')
    }
    underWay.delete(item)
    show(item, known)
  }
}
