/**
 * Holds the words of the scene's posts as plain data, which `momentsOfScene` turns into posts,
 * likes and comments. Recent posts are written out as objects, while older ones take a line each
 * and get their likes and time of day by calculation. The strings are small formats of their own:
 * people and pictures are separated by spaces, comments by line breaks, and `-` in `earlier`
 * stands for no picture. The words of an `earlier` line must begin with a character outside ASCII,
 * because that is how the parser finds where the picture names end. An `unread` entry without
 * words becomes a like.
 */
export interface SaidMoment {
  /**
   * An id such as `chen`, not a display name. The same ids are used in `likedBy` and `comments`.
   */
  by: string
  /**
   * Counted in calendar days, not in spans of 24 hours: 1 with `21:08` is yesterday evening, even
   * when the data is seeded this morning.
   */
  daysAgo: number
  /**
   * Hours and minutes on the server's local clock. Together with `daysAgo` it decides the order in
   * which posts are added, so their order in the list is free.
   */
  time: string
  /**
   * May be left out for a post of pictures alone, which is then stored with an empty text.
   */
  content?: string
  /** names of pictures, or of a film */
  media?: string
  /**
   * Ids in the order of their likes, four minutes apart: `su ye` gives su 4 minutes after the post
   * and ye 8. Somebody who may not read the author's posts is passed over and takes up no turn.
   */
  likedBy?: string
  /** "who: words", or "who @whom: words" */
  comments?: string
}

/**
 * The line breaks and blank lines belong to the post, as nothing splits a `content`.
 */
const routine = `今年给自己定了一条规矩：每周画一张不给客户看的画。

第一周画了楼下修鞋的大爷，他说比他年轻。第二周画了地铁里睡着的人，画到一半他醒了，我俩都假装没事。第三周什么也没画出来，把桌子擦了一遍。

后来发现，画得好不好其实没有那么要紧。要紧的是那一个小时里没有人催，没有“再亮一点”，也没有“感觉不太对”。就是看着一个东西，慢慢把它看清楚。

上个月翻出来数了数，一共四十一张。有三张很喜欢，有二十张看得过去，剩下的可以用来垫锅。可是你把它们按顺序排开，会发现手是慢慢松下来的，线条从小心翼翼变成了有点不讲道理。苏禾说像花开，我说像头发掉。

有人问能不能把这些画拿去印成本子。我想了两天，还是算了。它们就是给自己看的，一旦想着要给别人看，我的手又要紧起来。

如果你也有一件一直想做又觉得“没什么用”的事，我的建议是：先做十次。不用告诉别人，不用买新工具，不用等有空。十次以后再决定要不要继续。

我第十次画的是一碗面，王大勇看完说饿了。那是我今年收到的最好的评价。

下周画山。周六见。`

/** What the friends have posted, and what was said below it. */
export const posted: SaidMoment[] = [
  {
    by: 'chen',
    daysAgo: 1,
    time: '21:08',
    content: '香八拉，从天没亮走到天又黑了。九张，按顺序看。',
    media: 'firstlight sunrise valley signpost boardwalk maples snowline dusk window',
    likedBy: 'lin gu su zhou ye wang',
    comments: `gu: 第四张岔口，差点带错路的就是他
chen @gu: 我那是在构图
mia: 第五张是谁，好像海报
zhou: 我在哪
chen @zhou: 你在后面系鞋带，系了三次
zhou @chen: 鞋带的问题`,
  },
  {
    by: 'wang',
    daysAgo: 1,
    time: '19:40',
    content: '下山第一口。谁说要减肥来着？',
    media: 'table',
    likedBy: 'zhou gu lin',
    comments: `zhou: 我说的，明天开始
gu: 芝麻酱还有吗，我打包的那份没有
wang @gu: 周六给你背上山`,
  },
  {
    by: 'su',
    daysAgo: 1,
    time: '10:15',
    content: '给林阿姨的花，香槟玫瑰配洋甘菊。路上堵了四十分钟，它们比我精神。',
    media: 'bouquet',
    likedBy: 'lin ye chen',
    comments: 'lin: 我妈说这是她收过最好看的一束！！\nsu @lin: 阿姨喜欢就好',
  },
  {
    by: 'gu',
    daysAgo: 2,
    time: '17:22',
    content: '探路回来。左边那条塌了一小段，周六走右边。',
    media: 'signpost valley',
    likedBy: 'lin chen',
  },
  {
    by: 'chen',
    daysAgo: 2,
    time: '06:31',
    content: '山顶的云，五秒。',
    media: 'clouds',
    likedBy: 'lin gu he mia',
    comments: 'lin: 循环看了十遍',
  },
  { by: 'ye', daysAgo: 3, time: '22:47', content: '困。', likedBy: 'su' },
  {
    by: 'lin',
    daysAgo: 3,
    time: '20:05',
    content: '画了一张路线图，明天发群里。',
    media: 'route',
    likedBy: 'gu chen ye wang',
    comments: 'gu: 补给点标得比我清楚',
  },
  {
    by: 'lin',
    daysAgo: 4,
    time: '23:10',
    content: '下雨天，改图，第三杯。',
    media: 'rain',
    likedBy: 'su ye',
    comments: 'su: 少喝点咖啡\nlin @su: 这杯是热巧',
  },
  { by: 'chen', daysAgo: 5, time: '18:50', content: '长卷', media: 'panorama', likedBy: 'lin gu su ye wang' },
  { by: 'lin', daysAgo: 6, time: '21:30', content: routine, likedBy: 'su ye chen' },
  {
    by: 'wang',
    daysAgo: 7,
    time: '12:20',
    content: '胡同口那家，老板说认识我十年了。我搬来才八年。',
    media: 'noodles',
    likedBy: 'zhou lin ye',
    comments: 'zhou: 汤能续吗\nwang @zhou: 能，但是老板会看你一眼',
  },
  {
    by: 'su',
    daysAgo: 8,
    time: '08:05',
    content: '周二，开门。',
    media: 'flowershop',
    likedBy: 'lin ye wang gu chen',
    comments: 'ye: 紫色的是什么\nsu @ye: 紫菀，给你留一把',
  },
  {
    by: 'ye',
    daysAgo: 9,
    time: '16:40',
    content: '三年二班作文《我的好朋友》。有个孩子写的是他的自行车，写得特别好。',
    likedBy: 'lin su wang',
  },
  { by: 'gu', daysAgo: 11, time: '15:12', media: 'snowline maples', likedBy: 'chen lin' },
  {
    by: 'lin',
    daysAgo: 13,
    time: '19:18',
    content: '栈道的尽头是另一段栈道。',
    media: 'boardwalk',
    likedBy: 'chen su gu ye wang',
    comments: 'chen: 摄影：我',
  },
]

/** The months before, in a line each: who, how many days ago, with which pictures, and the words. */
export const earlier = `
su 16 bouquet 今天的最后一束，送给走错门的快递小哥。
wang 18 table 菜谱改了三版，他们说第一版最好。
chen 20 dusk morning 同一座山，早和晚。
gu 22 - 登山鞋开胶不要用502，会硬。问就是试过。
ye 25 - 放学路上捡到一个夕阳。
lin 27 peach snow ember lake 四张小色稿，选一张放大。选不出来。
wang 30 noodles 周末限定：自己做的面。
su 33 flowershop bouquet spring 新花到货了！
gu 36 valley 信号只有一格，够发这张。
chen 40 firstlight 四点半。
ye 44 - 家长会结束。嗓子也结束了。
lin 48 - 交稿！！！
wang 52 - 钓了一下午，鱼很好，没上来。
su 57 lake snow 关门一天，去看海的隔壁（湖）。
gu 61 sunrise dusk panorama 三天两夜，腿还是自己的。
chen 66 signpost 路牌比我会说话。
ye 71 window 自习课，窗外在下雨，没有人说话。
lin 77 maples 把树叶涂成橙色的那一刻，整张画都暖了一点。
wang 83 - 谁有多余的锅盖？直径 28。
su 90 bouquet 今天营业到九点，给刚想起纪念日的人。
gu 98 snowline 山顶风大，保温杯是好朋友。
chen 106 night 胶片冲出来了，这张漏光，但漏得很是地方。
ye 115 - 卷子批完了。最高分九十九，扣的那一分是他自己要求的。
lin 125 morning 开工之前，先把桌子擦了。
wang 140 table 十二个人的饭，先彩排一遍。
su 155 flowershop 打烊以后的花店，比白天香。
gu 171 firstlight valley 这条路，第七次。
chen 188 boardwalk 踩在木板上的声音，拍不下来。
ye 206 - 学生塞给我一颗煮鸡蛋，还是热的。
lin 225 spring lake 把公园画了两遍。
wang 246 noodles 面就该吃过水的。
su 268 bouquet 开店第一年的最后一天。谢谢每一个进来躲雨的人。
gu 292 sunrise 第一次带他们上山，一个都没丢。
chen 320 dusk 去年的这个时候，还不认识你们。
ye 366 - 换了新班级，四十一个名字，今晚背完。
`

/** What 林晓雨 hasn't read yet. */
export const unread: [who: string, words?: string][] = [
  ['su'],
  ['zhou', '这条路我跟得上吗'],
  ['chen', '图上少了我摔跤的地方'],
]
