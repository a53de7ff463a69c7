/**
 * Holds what people say in the bars: finished topics, and word lists from which bars.ts makes many
 * more. The walks belong to the hiking bar and are merged by date with topics made from paths and
 * calls. The keys of small have to equal the names of the bars there, as a bar without an entry
 * gets no topics. A title containing 最难忘 gets answers generated from peaks, ways and ends instead
 * of its own.
 */
export interface SaidTopic {
  /**
   * Id of the writer, who has to exist as a user.
   */
  by: string
  /**
   * Whole days back from today; 0 is today.
   */
  daysAgo: number
  title: string
  content?: string
  /**
   * The name without its icon, as in 装备. A name that the bar doesn't have leaves the topic outside
   * the sections.
   */
  section?: string
  /** names of views and photos, or the film */
  media?: string
  /**
   * Ids with spaces between; each one adds a like and 31 views.
   */
  likedBy?: string
  /** "who: words"; a line that begins with ">" answers the floor above it, "> who @whom: words" somebody there */
  answers?: string
}

/** The hiking bar's best, the newest last. */
export const walks: SaidTopic[] = [
  {
    by: 'gu',
    daysAgo: 21,
    title: '新人先看这里：第一次走山该带什么',
    section: '装备',
    content: `一双穿过的防滑鞋，比什么都重要。

水两升，冬天一升半。午饭带不用加热的。外套要挡风，不必厚。头灯每个人都带，哪怕说好四点下山。

药包队里有，个人常用药自己装。手机充满，开省电，别一路录视频。

最后一条：走不动就说。没有人会笑你，大家都有过第一次。`,
    likedBy: 'lin chen zhou su wang mia',
    answers: `mia: 头灯 = headlamp？学到了！
> gu: 对，别买最便宜的那种
> chen @mia: 我有一个多的，可以借你
zhou: 建议置顶
su: 鞋真的重要，别问我怎么知道的`,
  },
  {
    by: 'lin',
    daysAgo: 9,
    title: '画了一张香八拉的路线图，欢迎拿去用',
    section: '路线',
    media: 'route',
    content: '补给点和能下撤的岔口都标了。有错告诉我，我改。',
    likedBy: 'gu chen zhou',
    answers: `gu: 好汉坡后面那个岔口再往东一点点
> lin: 收到，周末改
wang: 字能不能大点，老花了`,
  },
  {
    by: 'chen',
    daysAgo: 5,
    title: '九张图，一座山的一天',
    section: '照片',
    media: 'night morning sunrise spring lake boardwalk dusk peach ember',
    likedBy: 'lin su gu ye he',
    content: '从四点半的头灯，到六点半的末班车。都是手机拍的，没修。',
  },
  {
    by: 'zhou',
    daysAgo: 4,
    title: '山顶的云海，拍了五秒手就冻僵了',
    section: '照片',
    media: 'clouds',
    likedBy: 'lin gu',
    answers: 'lin: 五秒也值',
  },
  {
    by: 'su',
    daysAgo: 3,
    title: '两条线怎么选：左边好走，右边好看',
    media: 'lake snow',
    content: '周日带妈妈去，想听听大家的。',
    answers: `gu: 带长辈走左边，台阶少
> su: 好的好的，谢谢南哥
ye: 右边二月路滑，等三月吧`,
  },
  {
    by: 'wang',
    daysAgo: 2,
    title: '下山以后去哪儿吃：八大处附近我吃过的三家，按辣度从低到高排，最后一家记得先要一壶酸梅汤再点菜',
    media: 'ember peach morning',
    likedBy: 'zhou',
    content: '第一家面汤可以续。第二家的烙饼要等二十分钟，值得等。第三家，别问，点就是了。',
  },
  {
    by: 'gu',
    daysAgo: 1,
    title: '你爬过最难忘的一座山，是哪一座？',
    content: '不一定最高，也不一定最远。说说为什么。',
    likedBy: 'lin chen zhou su ye wang mia he',
  },
  { by: 'chen', daysAgo: 0, title: '今早的光', media: 'sunrise', section: '照片', likedBy: 'lin' },
]

/** Who goes where, when and why: the many small topics of a lively bar. */
export const paths =
  '香八拉 凤凰岭 妙峰山 灵山 东灵山 百花山 海坨山 云蒙山 阳台山 鹫峰 潭柘寺古道 箭扣外围 戒台寺'.split(' ')
/**
 * Pairs of title and content, where # in the title gives way to the name of a path. Four calls for
 * each of the 13 paths make 52 topics, and the eight walks bring the bar to sixty. Just the first
 * # of a title is replaced, and the content is taken as it is, so a # there would remain.
 */
export const calls = [
  ['周六走#，还差两个人', '慢速队，八点集合，五点前下山。'],
  ['#现在路况怎么样？', '听说上周下过雨，有人刚去过吗？'],
  ['#捡到一副登山杖', '黑色，握把缠了红绳。报得出是谁绑的就还你。'],
  ['第一次走#，记一笔', '比想象的难，比想象的美。膝盖还在。'],
] as const

/**
 * Names divided by single spaces, so a name can't contain one. There are 26, used in turn and
 * started again for the 27th answer.
 */
export const peaks =
  '泰山 黄山 华山 小五台 四姑娘山大峰 武功山 梵净山 老家后面没有名字的那座 玉龙雪山 灵山 雾灵山 长白山 五台山 峨眉山 崂山 天目山 香山 太白山 哈巴雪山 庐山 衡山 莫干山 三清山 恒山 云台山 贺兰山'.split(
    ' ',
  )
/** How one went there, and how it ended: any two go together. */
export const ways = [
  '一个人去的',
  '跟我爸一起去的，他走得比我快',
  '国庆跟着人群上去的',
  '下着雨上去的',
  '大学室友硬拉我去的',
  '夜里两点出发',
  '走错了一个岔口',
  '本来不想去',
  '带着孩子去的',
  '换工作那阵子去的',
]
/**
 * There are 13 of these and 10 ways. As the two numbers share no factor, stepping through both
 * lists together meets each of the 130 pairs once. With 14 ends the pairs would repeat after 70,
 * so keep this in mind when adding or removing an entry.
 */
export const ends = [
  '到顶的时候云海刚好散开。',
  '山顶的泡面，比什么都香。',
  '差两百米没到顶，到现在还惦记。',
  '下山时膝盖抖了一路。',
  '之后三天没下得了楼梯。',
  '拍了两百张，一张都没发。',
  '在垭口坐了半个钟头，谁也没说话。',
  '日出没看见，看见了彩虹。',
  '第二年又去了一次。',
  '帽子被风吹走了，算是留给它的。',
  '路上遇见的人，现在还是朋友。',
  '回来就买了第一双登山鞋。',
  '什么都想通了，下山又忘了。',
]

/** The other bars, each with what was said there last. */
export const small: Record<string, SaidTopic[]> = {
  胶片日记: [
    {
      by: 'chen',
      daysAgo: 12,
      title: '过期十年的卷，还能拍吗',
      media: 'dusk peach',
      content: '能。颜色会往一边跑，但跑得挺好看。',
      likedBy: 'lin he',
      answers: 'he: 第二张像版画\n> chen: 那我去学版画',
    },
    { by: 'lin', daysAgo: 6, title: '路牌', media: 'signpost', likedBy: 'chen su' },
    {
      by: 'chen',
      daysAgo: 2,
      title: '长卷',
      media: 'panorama',
      content: '站在原地转了半圈，底片接起来有一米多。',
    },
  ],
  胡同里的小馆子: [
    {
      by: 'wang',
      daysAgo: 8,
      title: '炸酱面的酱，到底放不放糖',
      content: '我先说：放，一点点。不同意的来吵。',
      likedBy: 'zhou ye',
      answers: 'zhou: 不放\n> wang: 你先交代你是哪儿人\n> zhou @wang: 南方人也吃面\nye: 放。我妈也放。',
    },
    { by: 'zhou', daysAgo: 3, title: '凌晨一点还开着的店，求一家', content: '加班。' },
  ],
  插画练习簿: [
    {
      by: 'lin',
      daysAgo: 10,
      title: '每天十分钟，第三十天',
      media: 'spring lake morning snow',
      content: '前二十天都想放弃，第二十一天忘了放弃。',
      likedBy: 'su chen mia',
      answers: 'su: 第二张可以印成卡片放店里吗\n> lin: 当然！',
    },
    { by: 'he', daysAgo: 1, title: '大家用什么纸？', content: '水彩总起皱，裱纸又嫌麻烦。' },
  ],
  阳台种花: [
    {
      by: 'su',
      daysAgo: 7,
      title: '冬天的绣球不是死了，是睡了',
      content: '别挖，别天天浇。三月再看它。',
      likedBy: 'lin ye mia',
      answers: 'mia: 我已经挖了……\n> su: 埋回去，跟它说对不起',
    },
    { by: 'ye', daysAgo: 2, title: '教室窗台能种什么？朝北，孩子们会忍不住天天摸' },
  ],
  读书角: [
    {
      by: 'ye',
      daysAgo: 5,
      title: '这个月一起读一本薄的',
      content: '一百页以内。推荐请留书名和一句话，不剧透。',
      likedBy: 'lin',
      answers: 'lin: 一本讲走路的，走着走着就读完了',
    },
  ],
  能跑就先别动它: [
    {
      by: 'zhou',
      daysAgo: 4,
      title: '家里的旧电脑，怎么给爸妈用',
      content: '图标放大，桌面只留四个。远程协助装好。别教，写一张纸贴屏幕边上。',
      likedBy: 'wang gu',
    },
  ],
}
