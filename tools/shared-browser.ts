// Files that run in one browser share its storage: each begins with an empty one.
localStorage.clear()
sessionStorage.clear()
