/*
 * Draws the walk as a map and as a printable sheet with a height profile and a timetable. The list
 * of stops feeds the map labels, the profile and the table rows, so a changed height or distance
 * shows up in them together. Places holds the map position of each stop under the same index, and
 * the numbers on the map match those in the table. The totals in the headings and the prose are
 * plain text and do not follow the list.
 */
import type { Picture } from '../style.ts'

/** The way from 香山 to 八大处: kilometres, metres above the sea, and when one is there. */
const stops = [
  { name: '香山地铁站', km: 0, height: 90, time: '07:10' },
  { name: '打鹰洼', km: 4.2, height: 520, time: '08:50' },
  { name: '好汉坡', km: 7.6, height: 780, time: '10:20' },
  { name: '大觉寺岔口', km: 11.5, height: 610, time: '12:00' },
  { name: '八大处', km: 18, height: 110, time: '15:30' },
]
const font = 'font-family="Noto Sans CJK SC"'
/**
 * The end points of the curve pieces are the five places below, so a moved place needs the same
 * change here. The map strokes the path twice, wide in white and then dashed in orange; the short
 * dashes with round caps look like dots.
 */
const trail = 'M150 930C210 860 170 760 270 700S430 640 470 540 620 470 610 370 690 260 700 170'
/**
 * Pairs of x and y in the same order as stops. A sixth stop without a pair here would throw while
 * the map labels are built.
 */
const places = [
  [150, 930],
  [270, 700],
  [470, 540],
  [610, 370],
  [700, 170],
]

/** Rings around a top, as maps draw heights. */
const rings = (x: number, y: number, count: number, wide: number, turn: number) =>
  Array.from({ length: count }, (_, i) => {
    // Rings shrink in equal steps and never reach zero: 7 rings from 330 end at about 47. The
    // largest comes first because the rings are filled and would hide smaller ones under them. The
    // outline is about 100 units in radius, hence the division, and the non-scaling stroke keeps
    // the lines equally thick.
    const size = wide * (1 - i / count)
    return `<path transform="translate(${x} ${y}) rotate(${turn + i * 4}) scale(${size / 100})" vector-effect="non-scaling-stroke" d="M-100 0C-104-52-48-84 6-70S92-60 102-8 62 74 8 66-96 50-100 0Z"/>`
  }).join('')

/**
 * The terrain and rings lie under the trail, and the numbered circles come last to cover the line
 * where it passes a stop. With paint-order set to stroke, the white edge goes behind the letters
 * instead of eating into them.
 */
export const routeMap: Picture = {
  width: 900,
  height: 1080,
  drawing: `<rect width="900" height="1080" fill="#EDF4E4"/>
    <path d="M0 880Q220 820 300 1080H0ZM900 0H600Q640 140 900 260Z" fill="#E3E6EC"/>
    <g fill="#CFE5BE" stroke="#A9CC95" stroke-width="2">${rings(470, 560, 7, 330, -20)}${rings(250, 330, 5, 200, 30)}${rings(700, 800, 5, 190, 10)}</g>
    <path d="M-10 610C140 560 160 470 110 330S200 90 160-10" fill="none" stroke="#9CCDEB" stroke-width="13"/>
    <path d="${trail}" fill="none" stroke="#fff" stroke-width="17" stroke-linecap="round"/>
    <path d="${trail}" fill="none" stroke="#E0592A" stroke-width="8" stroke-linecap="round" stroke-dasharray="2 17"/>
    <path d="M470 540C560 600 640 640 690 760" fill="none" stroke="#3D7BD9" stroke-width="6" stroke-linecap="round" stroke-dasharray="2 14"/>
    <g ${font} font-weight="700" font-size="30" fill="#2B2F36" stroke="#fff" stroke-width="8" stroke-linejoin="round" paint-order="stroke">
      ${stops.map(({ name, height }, i) => `<text x="${places[i]![0]! + 30}" y="${places[i]![1]! - 8}">${name}<tspan font-size="22" font-weight="400" fill="#646B78"> ${height} m</tspan></text>`).join('')}
      <text x="610" y="812" font-size="26" fill="#3D7BD9">短线 · 护膝盖</text>
      <text x="40" y="78" font-size="44">香八拉 18 公里</text></g>
    ${places.map(([x, y], i) => `<circle cx="${x}" cy="${y}" r="17" fill="#fff" stroke="#E0592A" stroke-width="7"/><text x="${x}" y="${y! + 7}" ${font} font-size="20" font-weight="700" text-anchor="middle" fill="#E0592A">${i + 1}</text>`).join('')}`,
}

/** Height over distance. */
function profile() {
  // Kilometre 18 lands at 323.6 in the 360 wide box, which leaves room for the centred names at
  // both ends.
  const x = (km: number) => 32 + km * 16.2
  // SVG counts y downwards, so height is subtracted from the base line at 190: 780 m gives 41.8. A
  // much higher stop would push its name out of the top.
  const y = (height: number) => 190 - height * 0.19
  // Joining with L gives path data without the leading M, so the same string serves the open line
  // and the filled area, which adds its own start and end on the base line.
  const line = stops.map(({ km, height }) => `${x(km)} ${y(height)}`).join('L')
  return `<svg viewBox="0 0 360 216"><path d="M${x(0)} 190L${line}V190Z" fill="#FBE2D6"/><path d="M${line}" fill="none" stroke="#E0592A" stroke-width="4" stroke-linejoin="round"/>
    <path d="M20 190h320" stroke="#C9CED8"/>${stops.map(({ name, km, height }) => `<circle cx="${x(km)}" cy="${y(height)}" r="5" fill="#E0592A"/><text x="${x(km)}" y="${y(height) - 13}" text-anchor="middle" font-size="12" stroke="#fff" stroke-width="4" paint-order="stroke">${name}</text><text x="${x(km)}" y="208" text-anchor="middle" font-size="11" fill="#646B78">${km}</text>`).join('')}</svg>`
}

/** The sheet that one takes along. */
export const routeSheet = `<style>
  body { margin: 0; font: 15px/1.7 'Noto Sans CJK SC'; color: #14171c }
  h1 { margin: 0; font-size: 26px } h2 { margin: 22px 0 6px; font-size: 17px; color: #e0592a } p { margin: 0 } svg { width: 100% }
  table { width: 100%; border-collapse: collapse } td, th { padding: 7px 4px; border-bottom: 1px solid #e6e8ed; text-align: left }
  </style><h1>香八拉路线</h1><p>周末徒步小队 · 周六 07:00 香山地铁站集合 · 全程 18 公里，爬升 1100 米</p>
  <h2>高度和公里数</h2>${profile()}
  <h2>时间</h2><table><tr><th></th><th>到哪里</th><th>多远</th><th>多高</th><th>几点</th></tr>${stops
    .map(
      ({ name, km, height, time }, i) =>
        `<tr><td>${i + 1}</td><td>${name}</td><td>${km} km</td><td>${height} m</td><td>${time}</td></tr>`,
    )
    .join('')}</table>
  <h2>带上</h2><p>两升水、午饭、防滑的鞋、挡风的外套、登山杖。下山护住膝盖，别跑。</p>
  <h2>走不动怎么办</h2><p>从好汉坡走短线下山，四公里到公交站。掉队先原地等，别自己找路；手机没信号时往回走到上一个路牌。</p>`
