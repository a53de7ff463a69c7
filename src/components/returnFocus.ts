import { watch } from 'vue'
import { hasRealKeyboard } from '@/host'
import { giveBack } from '@/host/shell/holdKeyboard'

/** Once what lay over a page is closed, keys go on from where they were. A finger would only open a phone's keyboard. */
export const returnFocus = (isOpen: () => boolean) => watch(isOpen, (is) => is || giveBack(hasRealKeyboard()))
