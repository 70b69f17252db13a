import type { NoticeBoard, UpdateNotice } from '../update-notice.ts'

export function noticeBoard(): NoticeBoard {
  let notice: UpdateNotice = { update: null, updateStatus: null }
  return {
    state: () => notice,
    update: patch => void (notice = { ...notice, ...patch }),
  }
}
