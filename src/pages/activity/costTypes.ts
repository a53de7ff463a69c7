const names = ['AA制', '我请客', '你请客', '男A女免', '门票制', '女A男免', '免费']

/** Who pays, in the order of the codes. */
export const costTypeOptions = names.map((text, i) => ({ value: i + 1, text }))

export const getCostTypeText = (code?: number | null) => names[(code ?? 0) - 1] ?? '免费'
