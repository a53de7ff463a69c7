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
  /** what the user wants while a request is under way: the item itself may be read anew meanwhile */
  const wishes = new Map<Item, boolean>()

  return async function like(item: Item) {
    const isUnderWay = wishes.has(item)
    if (wait && isUnderWay) return
    let known = read(item)
    const wish = !(wishes.get(item) ?? known.on)
    wishes.set(item, wish)
    if (!wait) show(item, { on: wish, count: known.count + (wish ? 1 : -1) })
    if (isUnderWay) return
    try {
      for (let sent = 0; sent < MOST && (!sent || known.on !== wishes.get(item)); sent++) {
        known = await send(item)
      }
    } catch (error) {
      sayFailure(error, '操作失败')
    }
    wishes.delete(item)
    show(item, known)
  }
}
