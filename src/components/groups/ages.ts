/** For whom groups and activities are, by their youngest. */
export const ages = [
  { name: '18-25岁', value: 18, maxAge: 25 },
  { name: '26-35岁', value: 26, maxAge: 35 },
  { name: '36-45岁', value: 36, maxAge: 45 },
  { name: '46岁以上', value: 46, maxAge: 100 },
]
