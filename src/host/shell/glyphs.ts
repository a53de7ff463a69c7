/** Title buttons name their icons by the glyphs of the phone's icon fonts. */
export const glyphs: Record<string, { label: string; path: string }> = {
  '\ue657': { label: '搜索', path: 'M3 10a7 7 0 1 0 14 0a7 7 0 1 0 -14 0M21 21l-6 -6' },
  '\ue604': { label: '添加', path: 'M3 12a9 9 0 1 0 18 0a9 9 0 0 0 -18 0M9 12h6M12 9v6' },
  '\ue611': {
    label: '添加好友',
    path: 'M8 7a4 4 0 1 0 8 0a4 4 0 0 0 -8 0M16 19h6M19 16v6M6 21v-2a4 4 0 0 1 4 -4h4',
  },
  '\ue679': {
    label: '通知',
    path: 'M10 5a2 2 0 1 1 4 0a7 7 0 0 1 4 6v3a4 4 0 0 0 2 3h-16a4 4 0 0 0 2 -3v-3a7 7 0 0 1 4 -6M9 17v1a3 3 0 0 0 6 0v-1',
  },
}
