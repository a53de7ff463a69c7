export interface Talk {
  /** two people, or a group */
  among: string
  daysAgo: number
  /** who else has seen it all, when not everybody has */
  seenBy?: string
  /** of the first line */
  time: string
  /** who says what; a word in brackets is one of `things` */
  lines: string
}

/** What everybody has read. */
export const readTalks: Talk[] = [
  {
    among: 'view',
    daysAgo: 5,
    time: '10:20',
    lines: `
      su: 周一美术馆人最少，十点门口见
      lin: 我带速写本
      ye: 我请到假了！`,
  },
  {
    among: 'photo',
    daysAgo: 5,
    time: '16:40',
    lines: `
      chen: 这次的题目是“门”，每人三张
      mia: Any door? 冰箱门 counts?
      zhou: 冰箱门我能拍三十张`,
  },
  {
    among: 'books',
    daysAgo: 4,
    time: '12:30',
    lines: `
      lin: 这个月轮到叶老师挑书
      ye: 挑好了，薄的，放心
      su: 花店的灯修好了，周四晚上可以坐到九点`,
  },
  {
    among: 'chen gu',
    daysAgo: 5,
    time: '16:42',
    lines: `
      chen: 我到岔口了，往哪边？
      chen: [路牌]
      gu: 右边，上好汉坡，十分钟就到
      gu: 路面干的，有一段碎石，周六提醒大家穿防滑鞋
      chen: 山顶风大吗
      gu: [黄昏]
      chen: 等我，这个光我要拍`,
  },
  {
    among: 'lin chen',
    daysAgo: 4,
    time: '20:14',
    lines: `
      chen: 上周末的照片修好了，挑了二十来张
      lin: 这么快！我还以为要等到下个月
      chen: 雨停了在家没事做
      chen: [日出]
      chen: [栈道]
      chen: [全景]
      chen: [云海]
      chen: 你站在栈道上回头那张最好，光刚好落下来
      lin: 那张我要拿来当头像
      chen: 原图发你邮箱，手机上看会压缩`,
  },
  {
    among: 'lin su',
    daysAgo: 3,
    time: '11:02',
    lines: `
      lin: 禾禾，我妈周五生日，帮我配一束花好不好
      su: 阿姨喜欢什么颜色？
      lin: 淡一点的，她说大红的像开业
      su: 哈哈哈哈懂了
      su: 那用香槟玫瑰配洋甘菊，再加一点尤加利
      lin: 听你的！多少钱我转你
      su: 说什么呢，给阿姨的我送
      lin: 那周末饭我请`,
  },
  {
    among: 'table',
    daysAgo: 3,
    time: '17:45',
    lines: `
      wang: 各位，本周聚餐地点征集
      zhou: 上次那家烤鱼
      ye: 又是烤鱼，我们已经连续三周烤鱼了
      zhou: 说明它经得起考验
      su: 我想吃铜锅涮肉
      lin: +1
      gu: +1
      chen: +1
      wang: 好，涮肉。周日晚上六点半，我订位
      wang: [涮肉]
      zhou: 烤鱼下周见`,
  },
  {
    among: 'lin zhou',
    daysAgo: 2,
    time: '09:31',
    lines: `
      lin: 子墨，我电脑又卡在更新那一步了
      zhou: 转了多久
      lin: 从昨晚到现在
      zhou: ……长按电源十秒，重开
      lin: 好了！！
      zhou: 周末去吃烤鱼的话我就不收诊费
      lin: 又是烤鱼！
      zhou: 那就一杯美式`,
  },
  {
    among: 'lin ye',
    daysAgo: 2,
    time: '21:20',
    lines: `
      ye: 学校的外教想找人练中文，人特别好，推给你
      ye: [Mia名片]
      lin: 好呀，我正想练英文
      ye: 今天有个小朋友写作文，题目是《我的理想》
      ye: 他说想当一只树懒，因为树懒不用早读
      lin: 逻辑满分
      ye: 我给了他一个“优”，批注：树懒也要自己找吃的
      lin: 叶老师好严格`,
  },
  {
    among: 'hike',
    daysAgo: 1,
    time: '19:06',
    lines: `
      gu: 周六天气晴，12 到 21 度，适合走香八拉
      gu: 全程十八公里，爬升一千一，七点地铁站集合
      gu: [路线图]
      gu: [路线文件]
      gu: [集合地点]
      zhou: 七点？早上那个七点？
      gu: 早上那个七点
      chen: 我和顾南去踩过点，路况都在这里
      chen: [踩点记录]
      chen: 我带相机，顺便带一壶热咖啡
      su: 我带三明治，谁有忌口提前说
      lin: 不吃香菜！
      gu: 鞋一定要防滑，上次谁穿的板鞋自己知道
      zhou: 已买新鞋
      su: [爬山去]`,
  },
  {
    among: 'lin wang',
    daysAgo: 1,
    time: '12:18',
    lines: `
      wang: 猜猜这是什么歌
      wang: [哼歌]
      lin: 茉莉花！厨房里录的吧
      wang: 耳朵真灵
      wang: 晓雨，周日你们几个人来？我跟老板说一声
      lin: 应该七个都到
      lin: 子墨问能不能加一条烤鱼
      wang: 好嘞，大桌，加烤鱼`,
  },
]

export const unreadTalks: Talk[] = [
  {
    among: 'table',
    daysAgo: 1,
    time: '20:30',
    seenBy: 'su wang',
    lines: `
      ye: 周日我改完作业就来，别等我点菜
      lin: 甜点我带，巴斯克可以吧`,
  },
  {
    among: 'lin gu',
    daysAgo: 1,
    time: '21:47',
    lines: `
      gu: 周六的路线图我发群里了
      gu: 你膝盖好些没？不行的话我们走短线，别硬撑`,
  },
  {
    among: 'hike',
    daysAgo: 1,
    time: '22:10',
    lines: `
      su: 三明治定了：鸡胸、金枪鱼、鸡蛋各四个
      chen: 苏老板大气
      gu: 前一晚都早点睡，谁迟到谁背水`,
  },
]
