/**
 * What message texts ask of the IM client while they are drawn. The client puts its own look-ups in when
 * it starts; contents never import it, since it imports them.
 */
export const messageNames = {
  myId: () => '',
  /** friend alias, else the user's own name, else the id in angle brackets */
  userName: (userId: string) => `<${userId}>`,
  /** the alias in the group first */
  memberName: (_groupId: string, userId: string) => `<${userId}>`,
  /** the names that the users chose themselves, one for each id */
  userNames: (userIds: string[], _groupId?: string) => userIds,
  secretChatState: (_target: string): number | undefined => undefined,
}
