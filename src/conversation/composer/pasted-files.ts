/**
 * The files that are pasted, if the text beside them is no more than their names. Office programs put a picture of it
 * beside what was copied, and file managers the names or paths of files.
 */
export function pastedFiles(data: DataTransfer): readonly File[] {
  const files = Array.from(data.files)
  const lines = data.getData('text/plain').split(/[\r\n]+/)
  const isNamed = (line: string) => line.startsWith('file://') || files.some(({ name }) => line.trim().endsWith(name))
  return lines.every(line => !line.trim() || isNamed(line)) ? files : []
}
