import { lookUps } from './lookUps'

/** In tests "me" is signed in, and a user's name tells how it was asked for: "友lin", in a group "群lin". */
export function giveTestNames() {
  Object.assign(lookUps, {
    myId: () => 'me',
    userName: (id: string) => `友${id}`,
    memberName: (_: string, id: string) => `群${id}`,
  })
}
