/** A reason not to start, in one sentence for the person who started the server. */
export class CannotStart extends Error {}

/** The command with a further option. The others stay, since they name the data. */
function startWith(option: string) {
  const given = process.argv.slice(2).map((one) => (/\s/.test(one) ? `"${one}"` : one))
  return ['npm start --', ...given, option].join(' ')
}

const elsewhere = '或用 npm start -- --data 文件夹 换一个地方'

/** What to say of a failure at the start, where that has a reason that one can do something about. */
export function explained(error: unknown, folder: string) {
  const { code: given, path } = error as { code?: string; path?: string }
  const code = String(given)
  if (code.startsWith('SQLITE_BUSY')) {
    return new CannotStart(`数据文件夹 ${folder} 正被另一个运行中的 Tessaly 使用。请先停掉它，${elsewhere}。`)
  }
  if (/^SQLITE_(CORRUPT|NOTADB)/.test(code)) {
    return new CannotStart(
      `${folder} 里的数据已损坏，未作改动。请换回备份，或用 ${startWith('--fresh')} 清空后重新开始。`,
    )
  }
  if (code === 'SQLITE_FULL' || code === 'ENOSPC') {
    return new CannotStart(`磁盘已满，写不了数据文件夹 ${folder}。请腾出空间，${elsewhere}。`)
  }
  if (code === 'EACCES' || code === 'EPERM') {
    return new CannotStart(
      `当前用户不能写入 ${path}，可能是用 sudo 启动时留下的。请用 chown 把它所在的文件夹改归当前用户；数据也可用 npm start -- --data 文件夹 放到别处。`,
    )
  }
  if (/^(SQLITE_|EEXIST|ENOTDIR|EROFS|EIO)/.test(code)) {
    return new CannotStart(`数据文件夹 ${folder} 无法写入（${code}）。请检查它，${elsewhere}。`)
  }
  return error
}
