import { folderRequest } from './contract.ts'
import { runFolderCall } from './folder-access.ts'

/** Answers every request that comes from the main process. */
export function serveFolderCalls(port: Electron.ParentPort): void {
  port.on('message', ({ data }) => {
    const request = folderRequest.safeParse(data).data
    if (!request) return
    const { id, call, grants } = request
    void runFolderCall(call, grants).then(result => port.postMessage({ id, result }))
  })
}
