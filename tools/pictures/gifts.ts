import type { Picture } from './style.ts'

/** Presents to send: each stands on nothing, with its own light from above left. */
const present = (drawing: string): Picture => ({ width: 96, height: 96, drawing })

/** A colour that grows darker downwards. */
const fade = (id: string, from: string, to: string) =>
  `<linearGradient id="${id}" x1=".2" y1="0" x2=".8" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient>`

const turned = (steps: number, drawing: string, x: number, y: number) =>
  Array.from(
    { length: steps },
    (_, i) => `<g transform="rotate(${(360 / steps) * i} ${x} ${y})">${drawing}</g>`,
  ).join('')

export const flower = present(`
  <defs>${fade('petal', '#FF8A9A', '#F03E5E')}${fade('leaf', '#5FD38D', '#27A35F')}</defs>
  <path d="M48 58C50 72 48 82 46 92" fill="none" stroke="#2FA866" stroke-width="5" stroke-linecap="round"/>
  <path d="M48 82c4-14 16-16 24-14-2 10-12 18-24 14ZM47 88c-4-12-14-14-22-11 3 9 12 14 22 11Z" fill="url(#leaf)"/>
  ${turned(6, '<ellipse cx="48" cy="20" rx="12.500" ry="15" fill="url(#petal)"/>', 48, 38)}
  <circle cx="48" cy="38" r="12" fill="#FFD25E"/><circle cx="48" cy="38" r="12" fill="none" stroke="#F5B22B" stroke-width="2"/>
  <path d="M43 36v2M53 36v2M43.500 42q4.500 4 9 0" fill="none" stroke="#A8640B" stroke-width="2.400" stroke-linecap="round"/>`)

export const lollipop = present(`
  <defs>${fade('sweet', '#FFD0E4', '#FF6FAE')}${fade('ribbon', '#7CC4FF', '#3E8BF0')}</defs>
  <rect x="45" y="54" width="6" height="38" rx="3" fill="#F3E4D0"/><rect x="48" y="54" width="3" height="38" rx="1.500" fill="#DCC7AC"/>
  <circle cx="48" cy="35" r="30" fill="url(#sweet)"/>
  ${turned(6, '<path d="M48 35C46 22 52 12 64 9.500 58 5 50 4.500 44 5.300 38 14 40 27 48 35Z" fill="#fff" opacity=".78"/>', 48, 35)}
  <circle cx="48" cy="35" r="30" fill="none" stroke="#F04F97" stroke-opacity=".35" stroke-width="2"/>
  <ellipse cx="36" cy="20" rx="8" ry="4.500" transform="rotate(-38 36 20)" fill="#fff" opacity=".7"/>
  <path d="M48 68c-8-9-20-8-21-1s12 10 21 1Zm0 0c8-9 20-8 21-1s-12 10-21 1Z" fill="url(#ribbon)"/><circle cx="48" cy="68" r="4.500" fill="#2F74D6"/>`)

export const rose = present(`
  <defs>${fade('red', '#FF6478', '#BF1237')}${fade('fold', '#FF9AA6', '#E8304F')}${fade('green', '#57C785', '#1F8F55')}</defs>
  <path d="M48 56C49 70 47 81 43 93" fill="none" stroke="#23935A" stroke-width="5" stroke-linecap="round"/>
  <path d="M47 76c6-12 18-14 27-10-3 11-15 18-27 10ZM46 84c-4-12-15-15-24-11 3 10 14 16 24 11Z" fill="url(#green)"/>
  <path d="M48 65c-6-1-12 3-14 8 6 0 11-2 14-6 3 4 8 6 14 6-2-5-8-9-14-8Z" fill="#2FA866"/>
  <path d="M20 25c-2 22 9 41 28 41s30-19 28-41c-5-4-11-3-15 0C57 12 39 12 35 25c-4-3-10-4-15 0Z" fill="url(#red)"/>
  <ellipse cx="48" cy="22" rx="18" ry="14" fill="url(#fold)"/>
  <path d="M38 22c0-6 5-9 10-9 6 0 10 4 10 8 0 5-4 8-9 8-4 0-7-3-7-6 0-3 3-5 6-5 2 0 4 2 4 4" fill="none" stroke="#B3112F" stroke-width="2.600" stroke-linecap="round"/>
  <path d="M20 25c13 3 20 14 24 33-15-2-25-15-24-33Z" fill="#E22C4C"/><path d="M76 25C60 27 48 39 42 64c20 6 36-14 34-39Z" fill="url(#fold)"/>
  <path d="M76 25C60 27 48 39 42 64" fill="none" stroke="#B3112F" stroke-opacity=".45" stroke-width="2"/>`)

export const coffee = present(`
  <defs>${fade('cup', '#FFFFFF', '#DCE3F2')}${fade('drink', '#B97A4B', '#7A4725')}</defs>
  <ellipse cx="45" cy="84" rx="37" ry="7" fill="#C9D3E8"/><ellipse cx="45" cy="82" rx="37" ry="7" fill="#EEF2FA"/>
  <path d="M69 46h6a12 12 0 0 1 0 24h-9" fill="none" stroke="#D3DCEE" stroke-width="6"/>
  <path d="M15 40h60c0 26-10 42-30 42S15 66 15 40Z" fill="url(#cup)"/>
  <ellipse cx="45" cy="40" rx="30" ry="9" fill="#F7F9FD"/><ellipse cx="45" cy="41" rx="26" ry="7" fill="url(#drink)"/>
  <path d="M45 46c-9-2-12-5-8-7 3-1.500 6-.500 8 1.500 2-2 5-3 8-1.500 4 2 1 5-8 7Z" fill="#F6DFC4"/>
  <path d="M33 27c-5-6 4-9 0-16M46 25c-5-7 5-10 0-19M59 27c-5-6 4-9 0-16" fill="none" stroke="#B9C4DA" stroke-width="3.500" stroke-linecap="round" opacity=".85"/>`)

export const cake = present(`
  <defs>${fade('sponge', '#FFE2B8', '#F2B877')}${fade('cream', '#FFFFFF', '#FFDDE8')}</defs>
  <ellipse cx="48" cy="85" rx="40" ry="7" fill="#D8E0F2"/>
  <path d="M14 48v30c0 6 15 11 34 11s34-5 34-11V48Z" fill="url(#sponge)"/>
  <path d="M14 62c0 6 15 11 34 11s34-5 34-11v6c0 6-15 11-34 11s-34-5-34-11Z" fill="#FF7FA5"/>
  <path d="M14 46c0-6 15-11 34-11s34 5 34 11v8c0 7-7 8-8 1-2 9-11 10-12 3-2 10-13 10-14 2-1 8-12 8-14-2-1 7-10 6-12-3-1 7-8 6-8-1Z" fill="url(#cream)"/>
  <ellipse cx="48" cy="45" rx="30" ry="8" fill="#fff"/>
  <rect x="45" y="20" width="6" height="24" rx="2" fill="#7CC4FF"/><path d="M45 28l6-4M45 36l6-4" stroke="#fff" stroke-width="2.500"/>
  <path d="M48 3c6 7 7 14 0 16-7-2-6-9 0-16Z" fill="#FFB02E"/><path d="M48 10c3 4 3 7 0 8-3-1-3-4 0-8Z" fill="#FFF0B8"/>
  <g fill="#EB3557"><circle cx="30" cy="42" r="5.500"/><circle cx="66" cy="42" r="5.500"/><circle cx="38" cy="49" r="5"/><circle cx="58" cy="49" r="5"/></g>
  <g fill="#fff" opacity=".7"><circle cx="28.500" cy="40" r="1.600"/><circle cx="64.500" cy="40" r="1.600"/></g>`)

export const bear = present(`
  <defs>${fade('fur', '#E8B98A', '#B97B49')}${fade('love', '#FF8FA6', '#E8334F')}</defs>
  <circle cx="23" cy="22" r="13" fill="url(#fur)"/><circle cx="73" cy="22" r="13" fill="url(#fur)"/><circle cx="23" cy="23" r="7" fill="#F6D9BB"/><circle cx="73" cy="23" r="7" fill="#F6D9BB"/>
  <path d="M20 70c0-16 12-22 28-22s28 6 28 22c0 15-10 22-28 22S20 85 20 70Z" fill="url(#fur)"/>
  <ellipse cx="48" cy="38" rx="31" ry="28" fill="url(#fur)"/>
  <ellipse cx="48" cy="47" rx="14" ry="11" fill="#F9E3CC"/>
  <ellipse cx="48" cy="42" rx="5" ry="3.600" fill="#5A3420"/><path d="M48 45v4M42 50q6 5 12 0" fill="none" stroke="#5A3420" stroke-width="2.200" stroke-linecap="round"/>
  <circle cx="35" cy="35" r="3.400" fill="#3E2415"/><circle cx="61" cy="35" r="3.400" fill="#3E2415"/><circle cx="36" cy="34" r="1.100" fill="#fff"/><circle cx="62" cy="34" r="1.100" fill="#fff"/>
  <ellipse cx="28" cy="44" rx="4.500" ry="3" fill="#F58F7C" opacity=".55"/><ellipse cx="68" cy="44" rx="4.500" ry="3" fill="#F58F7C" opacity=".55"/>
  <path d="M48 90C30 80 26 68 35 63c6-3 11 0 13 5 2-5 7-8 13-5 9 5 5 17-13 27Z" fill="url(#love)"/>
  <ellipse cx="26" cy="73" rx="9" ry="7" transform="rotate(28 26 73)" fill="#CF9560"/><ellipse cx="70" cy="73" rx="9" ry="7" transform="rotate(-28 70 73)" fill="#CF9560"/>`)

export const crown = present(`
  <defs>${fade('metal', '#FFE58A', '#F0A21C')}${fade('rim', '#FFD34F', '#DF8A0B')}</defs>
  <path d="M14 74 7 30l20 16L48 14l21 32 20-16-7 44Z" fill="url(#metal)" stroke="#E0930F" stroke-width="1.500" stroke-linejoin="round"/>
  <path d="M48 14 33 74h15Z" fill="#fff" opacity=".28"/>
  <path d="M13 70c22 7 48 7 70 0v11c-22 8-48 8-70 0Z" fill="url(#rim)"/>
  <circle cx="7" cy="28" r="6" fill="#FF6F91"/><circle cx="48" cy="11" r="7" fill="#58B6FF"/><circle cx="89" cy="28" r="6" fill="#FF6F91"/>
  <g fill="#fff" opacity=".75"><circle cx="5.500" cy="26.500" r="1.700"/><circle cx="46" cy="9" r="2"/><circle cx="87.500" cy="26.500" r="1.700"/></g>
  <path d="m48 42 8 10-8 12-8-12Z" fill="#E93D68"/><path d="m48 42 8 10H40Z" fill="#FF8FAA"/>
  <circle cx="28" cy="60" r="4.500" fill="#38C793"/><circle cx="68" cy="60" r="4.500" fill="#38C793"/>
  <g fill="#fff"><circle cx="24" cy="79" r="2.400"/><circle cx="36" cy="81" r="2.400"/><circle cx="48" cy="82" r="2.400"/><circle cx="60" cy="81" r="2.400"/><circle cx="72" cy="79" r="2.400"/></g>`)

export const rocket = present(`
  <defs>${fade('hull', '#FFFFFF', '#CBD6EE')}${fade('fin', '#FF7A7A', '#D92F48')}${fade('fire', '#FFE27A', '#FF6A2B')}</defs>
  <g fill="#FFC94A"><path d="m13 22 2 5 5 2-5 2-2 5-2-5-5-2 5-2ZM82 60l1.500 4 4 1.500-4 1.500-1.500 4-1.500-4-4-1.500 4-1.500Z"/><circle cx="26" cy="10" r="2"/><circle cx="12" cy="52" r="2"/></g>
  <g transform="rotate(40 48 48)">
    <path d="M48 96c-11-8-12-18-8-26h16c4 8 3 18-8 26Z" fill="url(#fire)"/><path d="M48 86c-5-4-5-10-3-15h6c2 5 2 11-3 15Z" fill="#FFF3C4"/>
    <path d="M33 46C22 52 19 62 21 74l14-9ZM63 46c11 6 14 16 12 28l-14-9Z" fill="url(#fin)"/>
    <path d="M48-5C56 4 67 22 65 42c-1 12-4 21-7 28H38c-3-7-6-16-7-28C29 22 40 4 48-5Z" fill="url(#hull)"/>
    <path d="M48-5c5 6 11 13 14 22H34C37 8 43 1 48-5Z" fill="url(#fin)"/>
    <circle cx="48" cy="34" r="10" fill="#4E86F5"/><circle cx="48" cy="34" r="10" fill="none" stroke="#8FA4CC" stroke-width="3.500"/><path d="M42 32a7 7 0 0 1 6-5" fill="none" stroke="#fff" stroke-width="2.500" stroke-linecap="round"/>
    <path d="M36 60h24" stroke="#A9B8D8" stroke-width="3"/>
  </g>`)
