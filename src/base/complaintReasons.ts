interface Titled {
  id: number
  title: string
}

export interface ComplaintReason extends Titled {
  subTypes: Titled[]
  /** one is asked to tell more, and for pictures */
  needsEvidence: boolean
}

const reason = (id: number, title: string, { needsEvidence = true, subTypes = [] as Titled[] } = {}) => ({
  id,
  title,
  subTypes,
  needsEvidence,
})

/** What one can complain about. The page offers them, the server checks them, and the operators read them. */
export const complaintReasons: ComplaintReason[] = [
  reason(1, '发布不适当内容对我造成骚扰', {
    subTypes: [
      { id: 101, title: '色情' },
      { id: 102, title: '违法犯罪及违禁品' },
      { id: 103, title: '赌博' },
      { id: 104, title: '政治谣言' },
      { id: 105, title: '暴恐血腥' },
      { id: 106, title: '自杀自残' },
      { id: 107, title: '其他违规内容' },
    ],
  }),
  reason(2, '存在欺诈骗钱行为'),
  reason(3, '此账号可能被盗用了', { needsEvidence: false }),
  reason(4, '存在侵权行为(侵犯知识产权、人身权)'),
  reason(5, '发布伪冒品信息'),
  reason(6, '冒充他人'),
  reason(7, '侵犯未成年人权益'),
  reason(8, '粉丝无底线追星行为'),
]
