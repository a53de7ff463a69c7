/** 上联, 下联, 横批, by the words that they go with. */
const couplets: [words: string, first: string, second: string, horizontal: string][] = [
  ['福 满', '天增岁月人增寿', '春满乾坤福满门', '四季长安'],
  ['福 梅 竹', '梅开五福迎新岁', '竹报三多庆吉年', '五福临门'],
  ['春 花', '爆竹声声辞旧岁', '红梅朵朵迎新春', '辞旧迎新'],
  ['春 新', '一夜连双岁', '五更分二年', '恭贺新禧'],
  ['家 和', '和顺一门有百福', '平安二字值千金', '万象更新'],
  ['家 暖', '家过小康欢乐日', '春回大地艳阳天', '人心欢畅'],
  ['财 钱 富 发 店 生意', '生意兴隆通四海', '财源茂盛达三江', '财源广进'],
  ['顺 事业 工作 升', '一帆风顺年年好', '万事如意步步高', '吉星高照'],
  ['学 书 考', '书山有路勤为径', '学海无涯苦作舟', '学无止境'],
  ['寿 老 健康', '福如东海长流水', '寿比南山不老松', '松鹤延年'],
  ['平安 安', '岁岁平安三春美', '年年如意四季新', '竹报平安'],
]

/** # stands for whom they are for. */
const blessings: Record<string, string[]> = {
  新年: [
    '#，新年好！愿你新的一年睡得香、吃得好、笑得多，想做的事一件一件都做成，想见的人都在身边。',
    '#，又是一年。谢谢你一直都在。愿新年里的每一天都比昨天多一点惊喜，少一点辛苦。',
  ],
  生日: [
    '#，生日快乐！愿你又长一岁，却还像小时候一样，为一块蛋糕高兴半天。新的一岁，平安顺遂。',
    '#，今天你最大。愿你许的愿都算数，吹灭的蜡烛都替你把烦恼带走。',
  ],
  结婚: [
    '#，新婚快乐！愿你们把日子过成两个人的玩笑和一锅慢慢炖的汤，长长久久，热气腾腾。',
    '#，从今天起，好事有人分享，难事有人分担。祝你们白头偕老，天天都有话说。',
  ],
  毕业: [
    '#，毕业快乐！书包可以放下了，好奇心别放下。前面的路很宽，慢慢走，也能走很远。',
    '#，祝贺毕业！愿你去想去的地方，做喜欢的事，累了记得常回来看看。',
  ],
  乔迁: [
    '#，乔迁之喜！愿新家阳光满窗，灯火可亲，厨房常有香味，门口常有朋友。',
    '#，恭喜搬进新家！愿这里的每个角落，都慢慢长出好故事。',
  ],
  其他: [
    '#，愿你今天也有好心情：路上遇到绿灯，口袋里有糖，想起的人也正想起你。',
    '#，见字如面。愿你健康平安，所盼皆有回音。',
  ],
}

/**
 * The keys double as the words looked for in the request. 幽默 stands first, so a request for a 笑话
 * that names no other kind gets one of these.
 */
const jokes: Record<string, string[]> = {
  幽默: [
    '我问健身教练：想要明显的效果，用哪台器械最好？他想了想，指着门外说：取款机。',
    '医生说我要多出汗。我照做了：昨天看完房价，出了一身。',
    '我妈让我把阳台上的花浇一下。我说下着雨呢。她说：打着伞去。',
  ],
  冷笑话: [
    '一根火柴觉得头痒，挠了挠，把自己点着了。送到医院包扎，出来变成了棉签。',
    '北极熊为什么不吃企鹅？因为它撕不开包装，也够不着南极。',
    '小数点出门忘了带伞，回家就变大了十倍：它淋湿，往右滑了一位。',
  ],
  儿童: [
    '老师问：谁知道大象的左耳朵像什么？小明举手：像大象的右耳朵！',
    '妈妈：你怎么把苹果切开了又合上？宝宝：我看看它睡醒了没有。',
    '小兔子去买面包：老板，有一百个小面包吗？没有。第二天又问，还是没有。第三天老板说：有了！小兔子说：太好了，我买两个。',
  ],
  脑筋急转弯: [
    '什么东西越洗越脏？——水。',
    '一个人从十楼的窗户跳下来，却没有受伤，为什么？——他往屋里跳的。',
    '什么门永远关不上？——球门。',
  ],
  职场: [
    '老板：这个方案还差一点意思。我：差哪一点？老板：我要是知道，还要你做什么？我：差的就是您知道的那一点。',
    '同事问我周末加不加班。我说看情况。他问看什么情况。我说：看老板看不看得见。',
    '面试官：你最大的缺点是什么？我：太诚实。面试官：我不觉得这是缺点。我：我不在乎你怎么觉得。',
  ],
}

/** # stands for the amount. */
const redPackets: Record<string, string[]> = {
  新年: ['新年红包#元，福气装满一整年！', '#元到手，好运跟着走，新年快乐！'],
  生日: ['#元红包加一岁，天天开心不嫌累！', '生日快乐，#元请你吃块大蛋糕！'],
  结婚: ['#元贺新婚，甜甜蜜蜜过一生！', '红包#元送喜气，百年好合在一起！'],
  乔迁: ['#元贺乔迁，住得舒心又有闲！', '新家新气象，#元添个暖心灯！'],
  其他: ['#元不多，心意不少，愿你天天都好！', '红包#元请收下，好事马上就到家！'],
}

const HOW = `我这边还没有连接 AI 服务，只会拿现成的内容回答：可以对我说“春联 福”“生日祝福”“讲个冷笑话”“新年红包 88”。

想让我真的聊起来，请在启动 Tessaly 的电脑上设置 TESSALY_AI_URL（对话补全接口的完整地址）和 TESSALY_AI_KEY（它的密钥），再重新启动。`

/**
 * The `!` hides that an empty list would give undefined, so every list that comes here needs at
 * least one entry.
 */
const oneOf = <T>(all: T[]) => all[Math.floor(Math.random() * all.length)]!

/** The first of the table's words that the text has, or the first of the table. */
function choose(table: Record<string, string[]>, text: string) {
  const names = Object.keys(table)
  // The order of the keys decides: a text with both 新年 and 生日 gets a line for 新年, and a bare “祝福”
  // gets one too, since that key comes first.
  return oneOf(table[names.find((name) => text.includes(name)) ?? names[0]!]!)
}

/** An answer from a collection of our own, for who has connected no AI. */
export function sampleAnswer(text: string): string {
  // The lookbehind keeps the opening quote out of the match, which ends before the closing one:
  // 春联“福” gives 福. Without quotes it is "", and the callers below fall back to something else.
  const [quoted = ''] = /(?<=“)[^”]+/.exec(text) ?? []
  if (/春联|对联/.test(text)) {
    const about = quoted || text
    // One word of a row is enough to fit, so a quoted 福 fits the first two rows and chance picks
    // between them.
    const fitting = couplets.filter(([words]) => words.split(' ').some((word) => about.includes(word)))
    // When no row fits, the whole collection is drawn from, so `oneOf` never gets an empty list
    // here.
    const [, first, second, horizontal] = oneOf(fitting.length ? fitting : couplets)
    return `上联：${first}\n下联：${second}\n横批：${horizontal}`
  }
  // Asked before 祝福, so a text with both words gets a line for a red packet.
  if (text.includes('红包')) {
    // “新年红包 88” gives 88 and a 新年 line; a text without digits gets 8.88.
    const [amount = '8.88'] = /\d+(\.\d+)?/.exec(text) ?? []
    return choose(redPackets, text).replace('#', amount)
  }
  // 冷笑话 contains 笑话 and needs no test of its own; 脑筋急转弯 does not, so it is named.
  if (text.includes('笑话') || text.includes('脑筋急转弯')) return choose(jokes, text)
  if (text.includes('祝福')) return choose(blessings, text).replace('#', quoted || '朋友')
  return HOW
}
