/**
 * The stickers, set by set: each picture's file, which is called by its caption, and the words by which it is found
 * beside it. The app lists them, the server finds them, and `tools/pictures` draws them.
 */
const table = {
  b: `
    你好呀.jpg 可爱 开心 打招呼
    晚安.jpg 可爱 困 睡觉
    谢谢.png 开心 可爱 感谢
    抱抱.jpg 可爱 委屈 安慰
    在吗.jpg 可爱 疑问
    好的.png 开心 同意 收到
    对不起.jpg 委屈 道歉
    加油.png 开心 鼓励
    呜呜.jpg 流泪 委屈 难过
    哇.jpeg 惊讶
    哼.jpg 生气 可爱`,
  p: `
    666.jpg 开心 厉害 佩服
    哈哈哈.gif 开心 大笑
    好耶.gif 开心 庆祝
    鼓掌.gif 开心 厉害 佩服
    开心.jpg 高兴 快乐
    嘿嘿.jpg 开心 偷笑
    点赞.png 开心 厉害 佩服
    比心.jpg 开心 可爱 喜欢
    爱你.gif 开心 可爱 喜欢
    么么哒.jpg 可爱 喜欢 亲亲
    撒花.gif 开心 庆祝 恭喜
    恭喜发财.jpg 开心 祝福 新年
    生日快乐.png 开心 祝福 蛋糕
    干杯.jpg 开心 庆祝
    周末快乐.jpg 开心 休息
    早上好.jpg 开心 打招呼
    跳舞.gif 开心 庆祝
    冲呀.jpg 开心 鼓励 出发
    得意.jpg 开心 厉害
    稳了.jpg 开心 同意
    收到.png 同意 好的
    没问题.jpg 开心 同意 好的
    爬山去.jpg 开心 出发 周末
    好吃.jpg 开心 吃饭
    饿了.jpg 可爱 吃饭 委屈
    干饭.gif 开心 吃饭
    奶茶.jpg 可爱 开心 喝
    卖萌.jpg 可爱
    害羞.jpg 可爱 脸红
    求求你.jpg 可爱 委屈
    眨眼.gif 可爱 调皮
    乖巧.png 可爱 等待
    摸摸头.jpg 可爱 安慰
    生气.jpg 愤怒
    气死我了.gif 生气 愤怒
    不理你.jpg 生气 哼
    翻白眼.jpg 生气 无语
    拍桌子.jpg 生气 愤怒
    拒绝.png 生气 不要
    别催了.jpg 生气 忙
    委屈.jpg 难过 可怜
    人家不要.jpg 委屈 可爱 不要
    画圈圈.jpg 委屈 难过
    没人理我.jpg 委屈 孤单
    大哭.gif 流泪 难过 委屈
    泪目.jpg 流泪 感动
    感动.jpg 流泪 谢谢
    笑哭.png 流泪 开心 大笑
    心碎.jpg 流泪 难过
    惊讶.jpg 吃惊
    什么.png 惊讶 疑问
    吓我一跳.gif 惊讶 害怕
    不会吧.jpg 惊讶 疑问
    目瞪口呆.jpg 惊讶 无语
    吃瓜.jpg 看热闹 惊讶
    问号.jpg 疑问 惊讶
    无语.jpg 沉默
    困了.jpg 睡觉 晚安
    溜了.jpg 再见 出发
    再见.png 拜拜`,
}

export interface Sticker {
  set: keyof typeof table
  /** caption and ending */
  file: string
  caption: string
  words: string[]
}

const lines = (text: string) => text.trim().split(/\s*\n\s*/)

export const stickers: Sticker[] = (['b', 'p'] as const).flatMap((set) =>
  lines(table[set]).map((line) => {
    const [file, ...words] = line.split(' ')
    return { set, file: file!, caption: file!.slice(0, file!.lastIndexOf('.')), words }
  }),
)
