/** What one can hold against a post in the feed, in its own words. */
export const reportReasons = [
  '我不喜欢',
  '涉嫌欺诈',
  '涉政不当言论',
  '违法信息',
  '低俗色情',
  '违规广告',
  '危害人身安全',
  '谣言不实',
  '涉及未成年',
  '攻击辱骂',
  '违反公共道德',
  '盗图搬运',
  '侵权行为',
  '其他违规',
]
