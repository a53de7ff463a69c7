/** Whether somebody wants to sign in without the carrier, or has to. It holds as long as the app runs. */
export const otherWay = { isChosen: false }
