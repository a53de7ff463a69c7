/** How people get into a group who aren't in it. */
export const Entry = { Free: 0, ByApproval: 1, ForFee: 2 } as const

/**
 * Who may add members, unless joining takes more: anybody may join, members may add others; only they may; only
 * managers may, as in all groups that cost something.
 */
export const JoinType = { Open: 0, ByMembers: 1, ByManagers: 2 } as const
