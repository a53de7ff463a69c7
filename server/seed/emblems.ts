/** Pictures of groups, drawn of a few shapes: f is the ground, a and b are the colours, w is white, d is dark. */
const shapes = {
  track: `<circle class="w" cx="178" cy="58" r="24"/><g class="line a" stroke-width="18"><path d="M-20 222C30 120 210 120 260 222"/>
    <path d="M40 262C70 196 170 196 200 262"/></g><path class="line b" stroke-width="18" d="M8 246C50 158 190 158 232 246"/>`,
  tent: `<path class="b" d="M0 196h240v44H0z"/><path class="a" d="M36 196 120 64l84 132z"/>
    <path class="d" d="M120 108l36 88H84z"/><path class="w" d="M120 64v44l36 88h-14l-22-62-22 62H84l36-88z" opacity=".9"/>
    <g class="w"><circle cx="48" cy="54" r="4"/><circle cx="190" cy="44" r="5"/><circle cx="206" cy="92" r="3"/></g>`,
  bicycle: `<g class="line a" stroke-width="12"><circle cx="68" cy="150" r="38"/><circle cx="174" cy="150" r="38"/></g>
    <g class="line w" stroke-width="10"><path d="M68 150 96 92h62l16 58M96 92l26 58 36-58M122 150H68M86 72h20M158 92l-8-26h22"/></g>`,
  hills: `<circle class="w" cx="176" cy="62" r="24"/><path class="b" d="M0 184 76 84l54 70 34-40 76 78v48H0z"/>
    <path class="a" d="M0 214l66-46 52 40 58-52 64 52v32H0z"/><path class="w" d="M76 84l22 28-14 10-12-10-14 12-4-10z"/>`,
  pot: `<g class="line w" stroke-width="8"><path d="M92 66c-12-14 12-20 0-36M120 66c-12-14 12-20 0-36M148 66c-12-14 12-20 0-36"/></g>
    <path class="a" d="M52 108h136v56a30 30 0 0 1-30 30H82a30 30 0 0 1-30-30z"/>
    <path class="b" d="M44 88h152v22H44z"/><path class="d" d="M26 122h26v16H26zM188 122h26v16h-26z"/>`,
  buns: `<path class="w" d="M44 132c0-44 30-66 76-66s76 22 76 66z"/>
    <g class="line b" stroke-width="5"><path d="M120 66v34M96 70c2 14 8 22 16 30M144 70c-2 14-8 22-16 30"/></g>
    <path class="a" d="M32 132h176v26H32z"/><path class="d" d="M44 158h152v34H44z" opacity=".75"/>
    <g class="line a" stroke-width="4"><path d="M44 174h152"/></g>`,
  cup: `<g class="line w" stroke-width="8"><path d="M94 66c-12-14 12-18 0-34M128 66c-12-14 12-18 0-34"/></g>
    <g class="line a" stroke-width="14"><path d="M160 104c46-8 46 56-6 52"/></g>
    <path class="a" d="M54 84h114v54c0 32-20 46-57 46s-57-14-57-46z"/><path class="b" d="M40 190h142v14H40z"/>`,
  book: `<path class="b" d="M28 74c34-14 66-12 92 6 26-18 58-20 92-6v118c-34-12-66-10-92 8-26-18-58-20-92-8z"/>
    <path class="w" d="M40 66c30-12 58-8 80 10v108c-22-16-50-18-80-8zM200 66c-30-12-58-8-80 10v108c22-16 50-18 80-8z"/>
    <g class="line a" stroke-width="6"><path d="M58 92c16-4 30-2 44 4M58 116c16-4 30-2 44 4M182 92c-16-4-30-2-44 4M182 116c-16-4-30-2-44 4M58 140c16-4 30-2 44 4"/></g>`,
  stack: `<path class="a" d="M44 158h152v36H44z"/><path class="b" d="M60 122h128v36H60z"/>
    <path class="w" d="M52 86h112v36H52z"/><path class="d" d="M52 98h112v12H52zM60 134h12v12H60zM176 170h12v12h-12z" opacity=".5"/>
    <path class="a" d="M112 86c-6-20 4-38 22-44 4 20-4 38-22 44z"/>`,
  mystery: `<path class="w" d="M60 44h104v152H60z" transform="rotate(-8 112 120)"/><path class="b" d="M60 44h20v152H60z" transform="rotate(-8 112 120)"/>
    <circle cx="146" cy="128" r="40" fill="#fff" fill-opacity=".55"/><g class="line a" stroke-width="12"><circle cx="146" cy="128" r="40"/><path d="M176 158l32 34"/></g>`,
  camera: `<path class="d" d="M82 62h52l10 20H72z"/><rect class="a" x="32" y="80" width="176" height="108" rx="18"/>
    <path class="b" d="M32 112h176v16H32z"/><circle class="w" cx="120" cy="134" r="40"/><circle class="d" cx="120" cy="134" r="27"/>
    <circle class="b" cx="112" cy="126" r="9"/><circle class="w" cx="184" cy="98" r="6"/>`,
  notes: `<g class="line a" stroke-width="14"><path d="M92 166V68l84-20v98"/></g><path class="a" d="M86 62l96-23v28L86 90z"/>
    <ellipse class="a" cx="74" cy="168" rx="25" ry="19"/><ellipse class="b" cx="158" cy="148" rx="25" ry="19"/>`,
  ukulele: `<g transform="rotate(38 120 120)"><path class="d" d="M110 8h20v116h-20z"/><path class="b" d="M104 2h32v26h-32z"/>
    <circle class="a" cx="120" cy="130" r="34"/><circle class="a" cx="120" cy="180" r="46"/><circle class="d" cx="120" cy="150" r="15"/>
    <g class="line w" stroke-width="2"><path d="M115 14v176M125 14v176"/></g></g>`,
  clapper: `<path class="d" d="M42 100h156v92H42z"/><g transform="rotate(-12 42 96)"><path class="w" d="M42 66h156v28H42z"/>
    <path class="a" d="M58 66h24l-16 28H42zM106 66h24l-16 28H90zM154 66h24l-16 28h-24z"/></g>
    <path class="b" d="M104 122l42 24-42 24z"/>`,
  dice: `<rect class="a" x="38" y="92" width="104" height="104" rx="20" transform="rotate(-10 90 144)"/>
    <rect class="w" x="112" y="44" width="92" height="92" rx="18" transform="rotate(14 158 90)"/>
    <g class="w"><circle cx="62" cy="126" r="9"/><circle cx="90" cy="144" r="9"/><circle cx="118" cy="162" r="9"/></g>
    <g class="b"><circle cx="144" cy="66" r="8"/><circle cx="180" cy="76" r="8"/><circle cx="136" cy="102" r="8"/><circle cx="172" cy="112" r="8"/></g>`,
  stones: `<g class="line d" stroke-width="4" opacity=".45"><path d="M0 60h240M0 120h240M0 180h240M60 0v240M120 0v240M180 0v240"/></g>
    <g class="d"><circle cx="60" cy="120" r="25"/><circle cx="120" cy="180" r="25"/><circle cx="180" cy="60" r="25"/></g>
    <g class="w"><circle cx="120" cy="120" r="25"/><circle cx="60" cy="60" r="25"/></g>`,
  train: `<g class="line d" stroke-width="8"><path d="M84 190 56 234M156 190l28 44M74 210h92"/></g>
    <rect class="a" x="56" y="36" width="128" height="154" rx="26"/><path class="b" d="M56 126h128v16H56z"/>
    <path class="w" d="M72 64h42v44H72zM126 64h42v44h-42z"/><g class="w"><circle cx="82" cy="164" r="9"/><circle cx="158" cy="164" r="9"/></g>`,
  pencil: `<g transform="rotate(45 120 120)"><path class="a" d="M98 40h44v120H98z"/><path class="b" d="M98 18h44v24H98z"/>
    <path class="w" d="M98 160h44l-22 46z"/><path class="d" d="M112 190h16l-8 16z"/></g>
    <g class="line w" stroke-width="8"><path d="M120 206c20-14 34 12 52-2s22 4 34 0"/></g>`,
  bubbles: `<path class="a" d="M34 46h116a14 14 0 0 1 14 14v56a14 14 0 0 1-14 14H84l-30 28v-28H34a14 14 0 0 1-14-14V60a14 14 0 0 1 14-14z"/>
    <path class="w" d="M116 98h90a14 14 0 0 1 14 14v56a14 14 0 0 1-14 14h-12v26l-28-26h-50a14 14 0 0 1-14-14v-56a14 14 0 0 1 14-14z"/>
    <g class="line b" stroke-width="8"><path d="M128 128h66M128 152h42"/></g>`,
  laptop: `<rect class="d" x="52" y="56" width="136" height="96" rx="10"/><path class="w" d="M64 68h112v72H64z"/>
    <g class="line a" stroke-width="8"><path d="M96 88 80 104l16 16M144 88l16 16-16 16M126 84l-12 40"/></g><path class="b" d="M30 158h180v14a12 12 0 0 1-12 12H42a12 12 0 0 1-12-12z"/>`,
  kite: `<g class="line w" stroke-width="5"><path d="M112 150c-30 20 10 38-22 58"/></g><path class="a" d="M126 28l58 60-72 62-38-70z"/>
    <path class="b" d="M126 28l-52 52 64 4zM138 84l46 4-72 62z"/><path class="w" d="M20 196c0-16 24-16 28-4 18-6 26 14 12 20H28c-8 0-12-8-8-16z" opacity=".8"/>`,
  cat: `<path class="a" d="M52 62l38 26h60l38-26v78c0 34-30 56-68 56s-68-22-68-56z"/><path class="b" d="M64 82l22 16-22 14zM176 82l-22 16 22 14z"/>
    <g class="d"><ellipse cx="94" cy="134" rx="8" ry="11"/><ellipse cx="146" cy="134" rx="8" ry="11"/><path d="M112 152h16l-8 9z"/></g>
    <g class="line w" stroke-width="4"><path d="M76 154l-34-6M76 164l-32 8M164 154l34-6M164 164l32 8"/></g>`,
  dog: `<path class="a" d="M62 70c20-16 96-16 116 0l6 72c0 34-30 52-64 52s-64-18-64-52z"/><path class="b" d="M62 66c-28-4-40 34-28 70 20 4 34-20 38-60zM178 66c28-4 40 34 28 70-20 4-34-20-38-60z"/>
    <ellipse class="w" cx="120" cy="156" rx="36" ry="28"/><g class="d"><circle cx="94" cy="114" r="8"/><circle cx="146" cy="114" r="8"/><ellipse cx="120" cy="144" rx="13" ry="9"/></g>`,
  flower: `<g class="line d" stroke-width="9"><path d="M120 120v96"/></g><path class="d" d="M120 190c-34 2-48-16-50-36 28-2 46 10 50 36zM120 204c32 2 46-14 48-32-26-2-44 8-48 32z"/>
    <g class="a"><circle cx="120" cy="52" r="27"/><circle cx="162" cy="82" r="27"/><circle cx="146" cy="130" r="27"/><circle cx="94" cy="130" r="27"/><circle cx="78" cy="82" r="27"/></g><circle class="b" cx="120" cy="95" r="24"/>`,
  wood: `<path class="b" d="M38 84h120v92H38z"/><ellipse class="b" cx="38" cy="130" rx="22" ry="46"/><ellipse class="w" cx="158" cy="130" rx="26" ry="46"/>
    <g class="line a" stroke-width="6"><ellipse cx="158" cy="130" rx="15" ry="29"/><ellipse cx="158" cy="130" rx="4" ry="11"/><path d="M50 108h60M40 132h44M62 154h54"/></g>
    <path class="a" d="M104 84c-4-34 16-50 40-48 2 30-14 46-40 48z"/>`,
  yarn: `<g class="line w" stroke-width="9"><path d="M50 42l84 100M190 42l-84 100"/></g><circle class="a" cx="120" cy="142" r="60"/>
    <g class="line b" stroke-width="7"><path d="M72 118c30-20 66-20 96 0M64 142c36-18 76-18 112 0M76 174c28-14 60-14 88 0M98 88c-16 34-16 74 0 108"/></g><g class="line a" stroke-width="7"><path d="M160 188c20 20 36 0 58 14"/></g>`,
  houses: `<path class="b" d="M24 128l46-40 46 40v78H24z"/><path class="a" d="M96 102l58-50 58 50v104H96z"/><path class="d" d="M88 102l66-58 66 58-10 10-56-48-56 48z"/>
    <path class="w" d="M138 150h32v56h-32zM50 142h20v20H50zM114 118h20v20h-20zM174 118h20v20h-20z"/>`,
  parcel: `<path class="a" d="M46 96h148v104H46z"/><path class="b" d="M36 70h168v32H36zM106 70h28v130h-28z"/>
    <g class="line b" stroke-width="11"><path d="M120 68c-8-36-54-36-48-10 4 12 28 12 48 10zM120 68c8-36 54-36 48-10-4 12-28 12-48 10z"/></g>`,
  tower: `<path class="b" d="M0 166h34v-40h30v52h24v62H0zM152 178h26v-64l18-18 18 18v52h26v74h-88z"/><path class="a" d="M112 24h8v184h-8z"/>
    <g class="a"><circle cx="116" cy="76" r="15"/><circle cx="116" cy="142" r="26"/><path d="M104 142 84 212h12l20-64 20 64h12l-20-70z"/></g><path class="w" d="M0 208h240v32H0z" opacity=".7"/>`,
  fish: `<path class="a" d="M34 122c30-48 96-54 136-8l38-30c-6 26-6 46 0 74l-38-28c-40 44-106 40-136-8z"/><path class="b" d="M104 84c12-24 34-26 46-20-4 16-10 24-20 32z"/>
    <circle class="w" cx="72" cy="112" r="11"/><circle class="d" cx="70" cy="112" r="5"/>
    <g class="line w" stroke-width="5"><path d="M96 100c10 14 10 30 0 44M20 196c16-12 32 12 48 0s32 12 48 0 32 12 48 0 32 12 48 0"/></g>`,
}

/**
 * Derived from the keys of shapes, so adding a drawing there extends the type by itself, and a
 * caller that names a drawing which does not exist fails to compile.
 */
export type Emblem = keyof typeof shapes

/** Colours: the ground above and below, and two for the shapes. */
export function drawEmblem(emblem: Emblem, colours: string) {
  // Expects exactly four colours with one space between them, in this order: upper ground, lower
  // ground, a, b. A double space would yield an empty piece and shift the later colours by one
  // place, and a missing colour would end up in the SVG as the word undefined. Nothing checks this
  // at run time, and the string type does not show it to the caller.
  const [above, below, a, b] = colours.split(' ')
  // The style gives each of a, b, w and d two rules. With a as #f00 they read .a{fill:#f00} and
  // .line.a{fill:none;stroke:#f00}, so one letter colours a solid shape or an outline. The second
  // selector has two classes and outranks the first, whatever their order. A class on a group
  // reaches its children by inheritance. The ground is painted before the shapes, which would
  // otherwise vanish beneath it. Shapes are laid out on a 240 by 240 field and may run past it, as
  // track does from -20 to 260. Id g and the class names recur in each emblem, so inlining several
  // in one page would mix their colours.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="240" height="240" viewBox="0 0 240 240">
<style>.line{stroke-linecap:round;stroke-linejoin:round}${Object.entries({ a, b, w: '#fff', d: '#2b2f45' })
    .map(([name, colour]) => `.${name}{fill:${colour}}.line.${name}{fill:none;stroke:${colour}}`)
    .join('')}</style>
<defs><linearGradient id="g" x2="0" y2="1"><stop stop-color="${above}"/><stop offset="1" stop-color="${below}"/></linearGradient></defs>
<rect width="240" height="240" fill="url(#g)"/>${shapes[emblem]}</svg>`
}
