import type { Feature } from '../context'
import { cashier } from './cashier'
import { gold } from './gold'
import { goldStore } from './goldStore'
import { purse } from './purse'
import { withdrawals } from './withdrawals'

/** Money and gold: what one holds, how it comes in and how it goes out. Other features sell at the till. */
export const wallet: Feature[] = [purse, withdrawals, gold, goldStore, cashier]
