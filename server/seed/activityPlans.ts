/**
 * Holds the activities of the scene as plain data, with dates counted in days from today so that
 * they move along with the day of seeding. Longer plans are written as objects, and many short
 * ones as lines of text that fromLine turns into the same shape. The combined list is put in order
 * of age and stored by activitiesOfScene, which also fills in the optional fields. People, places
 * and pictures are given by name, several in one string with spaces between, so a single name
 * can't contain a space.
 */
export interface Planned {
  by: string
  /**
   * Also decides the order of adding: the larger number goes first.
   */
  madeDaysAgo: number
  /** from today, also backwards; without it, it goes on */
  inDays?: number
  /**
   * Start of the day's programme as "HH:MM", 09:00 if left out; not used without inDays.
   */
  clock?: string
  /**
   * Length from the start, 4 if left out: 14:00 with 3 hours ends at 17:00.
   */
  hours?: number
  title: string
  content: string
  /** the number of a category */
  about: number
  /** named places: where people meet, and where they go if that is elsewhere */
  where: string
  places: number
  cost: number
  /** yuan for whoever stays away */
  deposit?: string
  images?: string
  /**
   * Just the first film is used, unlike the pictures.
   */
  video?: string
  /**
   * Ids of people whose sign-ups get approved; their number also raises the views.
   */
  joined?: string
  /** signed up, and not accepted yet */
  asking?: string
  /**
   * Lines of "who: words", an hour apart in this order. A second colon followed by a space would
   * cut the words short.
   */
  asked?: string[]
  /** "signUps": nobody can join any more */
  closed?: 'rejected' | 'cancelled' | 'ended' | 'signUps'
}

/** 林晓雨 has organised one in each state. */
const ofLin: Planned[] = [
  {
    by: 'lin',
    madeDaysAgo: 150,
    title: '每月一本书 · 共读',
    content: '一个月读一本，读不完也可以来听。每月最后一个周四晚上，在花店里聊两个小时。',
    about: 3,
    where: '南锣鼓巷',
    places: 12,
    cost: 7,
    images: 'flowershop window',
    joined: 'ye su chen n3 n7',
    asked: ['ye: 这个月读哪本？', 'lin: 《夜航西飞》，书店还有十本。'],
  },
  {
    by: 'lin',
    madeDaysAgo: 4,
    inDays: 9,
    clock: '14:00',
    hours: 3,
    title: '胡同速写，画一扇窗',
    content: '带一支笔就行，纸我来准备。画得像不像不重要，坐下来看半小时，就会发现窗台上的猫。',
    about: 13,
    where: '什刹海公园',
    places: 8,
    cost: 7,
    images: 'window maples',
    joined: 'su n4',
    asking: 'he n11',
    asked: ['n11: 完全不会画可以来吗？'],
  },
  {
    by: 'lin',
    madeDaysAgo: 40,
    inDays: -12,
    clock: '13:30',
    title: '旧物交换下午',
    content: '带一件不用的东西来，换一件别人的回去。剩下的一起送去社区。',
    about: 14,
    where: '地坛公园',
    places: 15,
    cost: 7,
    images: 'table',
    joined: 'su ye n1 n2 n6 n8',
  },
  {
    by: 'lin',
    madeDaysAgo: 16,
    inDays: 3,
    clock: '10:00',
    title: '湖边写生',
    content: '天气预报说有大风，改天再约。',
    about: 13,
    where: '北海公园',
    places: 6,
    cost: 7,
    images: 'lake',
    joined: 'chen',
    closed: 'cancelled',
  },
  {
    by: 'lin',
    madeDaysAgo: 60,
    inDays: 20,
    title: '卖画集市',
    content: '摆摊卖画。',
    about: 14,
    where: '王府井大街',
    places: 5,
    cost: 5,
    closed: 'rejected',
  },
]

/**
 * Plans of the other main people; zhou's has no inDays and so becomes a long-term one.
 */
const ofFriends: Planned[] = [
  {
    by: 'gu',
    madeDaysAgo: 3,
    inDays: 5,
    clock: '07:00',
    hours: 9,
    title: '香八拉全程，慢慢走',
    content: '18 公里，爬升 900 米。两升水、午饭、防滑的鞋。走不动有短线可以下。',
    about: 1,
    where: '苹果园地铁站 香山公园',
    places: 12,
    cost: 1,
    deposit: '20',
    images: 'signpost sunrise boardwalk',
    video: 'clouds',
    joined: 'chen zhou su n5 n10 n13 n16 n19 n21',
    asked: ['su: 可以带狗吗？', 'gu: 牵绳就行，水给它也带一份。'],
  },
  {
    by: 'chen',
    madeDaysAgo: 6,
    inDays: 2,
    clock: '17:10',
    hours: 2,
    title: '拍一场日落',
    content: '手机也可以。教你怎么等到天色最好的那十分钟。',
    about: 4,
    where: '天坛公园',
    places: 6,
    cost: 7,
    images: 'dusk firstlight',
    joined: 'lin n6 n12 n15 n22',
  },
  {
    by: 'su',
    madeDaysAgo: 8,
    inDays: 12,
    clock: '10:00',
    hours: 2,
    title: '插一瓶带回家的花',
    content: '花材、花瓶都包含在内。下午店里照常营业，可以留下来喝茶。',
    about: 13,
    where: '雍和宫',
    places: 8,
    cost: 5,
    deposit: '30',
    images: 'bouquet flowershop',
    joined: 'ye n3 n7',
  },
  {
    by: 'wang',
    madeDaysAgo: 2,
    inDays: 1,
    clock: '18:30',
    hours: 3,
    title: '涮肉局，我请客',
    content: '发奖金了。人多热闹，来就行，不劝酒。',
    about: 2,
    where: '王府井大街',
    places: 6,
    cost: 2,
    images: 'table noodles',
    joined: 'gu zhou n4 n9 n18',
  },
  {
    by: 'ye',
    madeDaysAgo: 11,
    inDays: 16,
    clock: '09:30',
    hours: 3,
    title: '带孩子认树叶',
    content: '每个孩子做一本自己的叶子书。适合六到十岁，家长一起来。',
    about: 11,
    where: '奥林匹克森林公园',
    places: 20,
    cost: 7,
    images: 'maples spring',
    joined: 'n2 n8 n11 n14 n17',
  },
  {
    by: 'zhou',
    madeDaysAgo: 90,
    title: '早上六点的跑步',
    content: '每天都在，跑多少算多少，跑完一起吃早饭。',
    about: 1,
    where: '朝阳公园',
    places: 30,
    cost: 7,
    images: 'morning',
    joined: 'gu n1 n5 n20',
  },
]

/** Who, made so many days ago, in so many days, when, what | kind | where | places | cost | picture | joined | words */
const others = `
  n1 5 4 14:00 桌游下午，新手友好 | 7 | 三里屯太古里 | 8 | 1 | table | n2 n3 | 规则现场教，三款轮着玩。
  n2 9 7 19:30 一起看老电影 | 6 | 798艺术区 | 15 | 5 | night | n4 n5 n6 | 放完聊半小时，不剧透。
  n4 3 6 08:00 城墙根下的晨跑 | 1 | 天坛公园 | 10 | 7 | morning | n1 | 五公里，配速七分，聊着天能跑完。
  n5 12 10 15:00 猫咪用品交换 | 12 | 地坛公园 | 12 | 7 | - | n8 n9 | 不带猫，只带猫不要的东西。
  n6 7 14 13:00 学做一碗手擀面 | 2 | 南锣鼓巷 | 6 | 1 | noodles | n10 n11 | 面粉管够，吃完再走。
  n7 4 18 09:00 古建筑里认斗拱 | 9 | 故宫博物院 | 10 | 5 | signpost | n12 | 建筑系学生带队，边走边讲。
  n8 6 21 19:00 英语角，随便聊 | 9 | 国家图书馆 | 16 | 7 | window | n13 n14 n15 | 说错没关系。
  n9 2 25 10:00 潭柘寺看古树 | 8 | 苹果园地铁站 潭柘寺 | 9 | 4 | valley | n16 | 坐公交去，山里比城里冷。
  n10 8 28 14:30 河边弹琴 | 5 | 什刹海公园 | 10 | 7 | lake | n17 n18 | 吉他、尤克里里、口琴都行。
  n11 5 33 09:30 闲置书换书 | 3 | 国家图书馆 | 20 | 7 | - | n19 | 带三本，换三本。
  n12 10 40 13:00 春天的第一次野餐 | 2 | 奥林匹克森林公园 | 14 | 1 | spring | n20 n21 n22 | 每人带一道菜。
  n13 3 47 10:00 颐和园走一圈 | 1 | 颐和园 | 12 | 6 | panorama | n23 | 走到十七孔桥拍照。
  n14 6 55 18:00 求职简历互相改 | 10 | 清华大学 | 8 | 3 | - | n24 | 你请我喝咖啡，我帮你看简历。
  n15 4 64 05:00 去看日出 | 4 | 香山公园 | 10 | 1 | sunrise | n1 n2 | 带头灯和外套，山顶有风。
  n16 9 75 09:00 环球影城，凑个四人 | 8 | 环球影城 | 4 | 5 | ember | n3 | 票自己买，一起排队不无聊。
  n17 7 88 14:00 陶艺体验 | 13 | 798艺术区 | 8 | 5 | peach | n4 n5 | 捏一只碗，三周后来取。
  n18 11 100 08:30 骑车去八大处 | 1 | 苹果园地铁站 | 15 | 7 | route | n6 n7 | 单程二十公里，有人收尾。
  n19 30 - - 周三羽毛球 | 1 | 清华大学 | 12 | 1 | - | n8 n9 n10 | 每周三晚上，双打为主。
  n20 45 - - 一起学手语 | 9 | 地坛公园 | 20 | 7 | spring | n11 n12 | 每周六上午，从打招呼学起。
  n21 3 8 18:20 外滩夜跑 | 1 | 外滩 | 20 | 7 | night | n13 n14 | 从外白渡桥到十六铺。`

/**
 * Reads one line of others. A line can't set hours, deposit, video, asking, asked or closed, so
 * these take their defaults.
 */
const fromLine = (line: string): Planned => {
  // The bar divides the eight parts, so no part may contain one, the closing words included.
  const [head = '', about, where = '', places, cost, picture = '', joined, content = ''] = line
    .split('|')
    .map((part) => part.trim())
  // The title comes last because it takes the rest of the head, spaces and all. A head that
  // doesn't fit gives null, and taking it apart throws while the module loads.
  const [, by = '', made, day = '', clock, title = ''] = /^(\w+) (\d+) (\S+) (\S+) (.+)$/.exec(head)!
  // "n1 5 4 14:00" becomes made 5 days ago, starting in 4 days at 14:00. For "n19 30 - -" the day
  // turns into undefined, while the clock stays "-" and is never read, as there is no start.
  return {
    by,
    madeDaysAgo: Number(made),
    inDays: day === '-' ? undefined : Number(day),
    clock,
    title,
    content,
    about: Number(about),
    where,
    places: Number(places),
    cost: Number(cost),
    images: picture === '-' ? '' : picture,
    joined,
  }
}

/**
 * Trimming others first removes the line break after its opening quote, which would otherwise
 * yield an empty line that fromLine can't read. The last plan is an object because it sets closed.
 * The order here doesn't matter, since activitiesOfScene sorts a copy by age.
 */
export const planned: Planned[] = [
  ...ofLin,
  ...ofFriends,
  ...others
    .trim()
    .split('\n')
    .map((line) => fromLine(line.trim())),
  {
    by: 'n22',
    madeDaysAgo: 6,
    inDays: 3,
    clock: '20:00',
    title: '深夜烤串',
    content: '名单已经报给店里了，下次再约。',
    about: 2,
    where: '三里屯太古里',
    places: 10,
    cost: 1,
    images: 'ember',
    joined: 'n1 n2 n3',
    closed: 'signUps',
  },
]
