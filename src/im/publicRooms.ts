/** The chatrooms that are open to everybody, in their order. */
export const publicRooms = [1, 2, 3].map((n) => ({ id: `chatroom${n}`, title: `Corvane聊天室${n}` }))
