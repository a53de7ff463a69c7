/** Who is measured in the scene "many": the first person's chat with the second one holds 5,000 messages. */
export const BUSY = { id: 'busy', number: '13800000001', name: '忙碌的人' }
export const FRIEND = { number: '13900000001', name: '李子涵' }
/** holds 1,000 messages */
export const GROUP = '第 1 项目组'
