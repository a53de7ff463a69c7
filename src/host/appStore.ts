import { askLocalServer, untilAnswered } from './localServer'
import { tryPayment } from './payment'
import { phone } from './phone'

/** A purchase, until the app has finished it. */
export interface StorePurchase {
  transactionIdentifier: string
  /** proves the purchase to the app server */
  transactionReceipt: string
  /** "1" is a paid one, "2" a failed one */
  transactionState: string
  payment: { productid: string; username: string }
}

interface Product {
  productid: string
  title: string
  /** in yuan */
  price: number
}

/** What an iPhone sells inside of apps. */
interface IapChannel {
  id: 'appleiap'
  requestProduct(productid: string): Promise<Product>
  /** The purchase stays unfinished until the app finishes it, also over a restart. */
  requestPayment(order: { productid: string; username: string }): Promise<StorePurchase>
  restoreCompletedTransactions(): Promise<StorePurchase[]>
  finishTransaction(purchase: StorePurchase): Promise<void>
}

const trialStore: IapChannel = {
  id: 'appleiap',

  requestProduct: (productId) => askLocalServer('store/product', { query: { productId } }),

  async requestPayment({ productid, username }) {
    const { title, price } = await trialStore.requestProduct(productid)
    const id = crypto.randomUUID()
    return tryPayment({ at: 'App Store', title, price: price.toFixed(2) }, () =>
      untilAnswered(() =>
        askLocalServer('store/buy', { method: 'POST', body: { id, productId: productid, username } }),
      ),
    )
  },

  restoreCompletedTransactions: () => askLocalServer('store/purchases'),

  finishTransaction: ({ transactionIdentifier: id }) =>
    askLocalServer('store/finish', { method: 'POST', body: { id } }),
}

/** Other phones have none. */
export const iapChannel = () => (phone.platform === 'ios' ? trialStore : undefined)
