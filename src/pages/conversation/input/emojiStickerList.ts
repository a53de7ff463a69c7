import { Config } from '@/base/config'
import { stickers } from '@/base/stickers'
import { EMOJI_POSTER } from './emojiPoster'

/** Faces, hands, people at work, animals, signs, sky, food, celebrations and sports, places, things. */
const emojis = `
  😁 😂 😃 😄 😅 😆 😇 😈 👿 😉 😊 😋 😌 😍 😎 😏 😐 😑 😒 😓 😔 😕 😖 😗 😘 😙 😚 😛 😜 😝
  😞 😟 😠 😡 😢 😣 😤 😥 😦 😧 😨 😩 😪 😫 😬 😭 😮 😯 😰 😱 😲 😳 😴 😵 😶 😷 🙂 🙃 🙄 🤔
  🤗 🤣 🤤 🤩 🤭 🥰 🥺 🥳 😺 😸 😹 😻 😼 😽 🙀 😿 😾
  👍 👎 👌 ✌️ 🤞 🤟 🤘 🤙 👈 👉 👆 👇 ☝️ ✋ 🤚 👋 👏 🙌 👐 🤝 🙏 ✊ 👊 💪 ✍️ 👀
  🧑‍💻 🧑‍🏫 🧑‍⚕️ 🧑‍🍳 🧑‍🔧 🧑‍🎨 🧑‍🚀 🧑‍🌾
  🐶 🐱 🐭 🐹 🐰 🦊 🐻 🐼 🐨 🐯 🦁 🐮 🐷 🐸 🐵 🐔 🐧 🐦 🐤 🦉 🐺 🐴 🦄 🐝 🦋 🐞 🐢 🐍 🐙 🐠
  🐬 🐳
  ❤️ 🧡 💛 💚 💙 💜 🖤 💔 💕 💖 💘 💋 💯 💢 💥 💫 💤 ✅ ❌ ❓ ❗ ⭕ ⚠️ ♻️
  ☀️ 🌤️ ⛅ ☁️ 🌧️ ⛈️ 🌈 ❄️ ⛄ ⚡ 🔥 🌙 ⭐ 🌟 ✨ 🌊 🌸 🌹 🌻 🍀
  🍎 🍊 🍌 🍉 🍇 🍓 🍑 🍍 🥑 🌽 🍞 🍔 🍟 🍕 🍜 🍚 🍣 🥟 🍦 🍩 🍪 🎂 ☕ 🍵 🍺 🍻 🍷
  🎉 🎊 🎈 🎁 🎆 🎇 🧨 🏮 🧧 ⚽ 🏀 🏈 ⚾ 🎾 🏐 🏓 🏸 ⛳ 🏊 🚴 🏃 ⛷️ 🏂 🎣 🏆 🥇 🎯 🎮 🎲
  🏠 🏡 🏢 🏥 🏦 🏨 🏫 🏭 🏯 🏰 🗼 ⛺ 🏝️ 🏔️ 🚗 🚕 🚌 🚑 🚒 🚓 🚚 🚜 🏍️ 🚲 🚂 🚄 🚇 ✈️ 🚀 🚁
  ⛵ 🚢
  ⌚ 📱 💻 ⌨️ 🖥️ 🖨️ 📷 📹 📺 📻 ☎️ 🔋 💡 🔦 📚 📖 📝 ✏️ 📌 📎 🔑 🔒 🔨 🔧 💊 💉 🛒 💰 💳 💎
  📦 📮 ⏰ ⌛ 🎵 🎤 🎧 🎸 🎹 🎬 🎨 👓 👕 👗 🎈 🎉 🎁 🧸 🛍️ 🚪 🛏️ 🚿 🧻 🧹 🔔 ✂️ 🗑️
`

interface Category {
  category: string
  /** the picture by which it is chosen */
  poster: string
  emojis?: string[]
  stickers?: string[]
}

const setOf = (set: string) =>
  stickers
    .filter((sticker) => sticker.set === set)
    .map(({ file }) => `${Config.stickerBaseUrl()}${set}/${encodeURIComponent(file)}`)

const stickerCategory = (set: string): Category => {
  const addresses = setOf(set)
  return { category: `sticker-${set}`, poster: addresses[0]!, stickers: addresses }
}

/** What the panel offers: emoji for the text, and two sets of stickers. */
export const emojiStickerList: Category[] = [
  { category: 'emoji', poster: EMOJI_POSTER, emojis: emojis.trim().split(/\s+/) },
  stickerCategory('b'),
  stickerCategory('p'),
]
