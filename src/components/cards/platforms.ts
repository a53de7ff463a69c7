/** Where else one can be found, by the card's keys: what a field, an entry and the box with the value are called. */
export const platforms = [
  { key: 'douyin', label: '抖音', title: '抖音号', icon: '/static/image/icon/douyin1.png' },
  { key: 'xiaohongshu', label: '小红书', title: '小红书', icon: '/static/image/icon/xiaohongshu.png' },
  { key: 'kuaishou', label: '快手', title: '快手', icon: '/static/image/icon/kuaishou.png' },
  { key: 'weibo', label: '微博', title: '微博', icon: '/static/image/icon/weibo.png' },
  { key: 'toutiao', label: '今日头条', title: '今日头条', icon: '/static/image/icon/toutiao.png' },
  { key: 'gongzhonghao', label: '公众号', title: '公众号', icon: '/static/image/icon/gongzhonghao.png' },
]
