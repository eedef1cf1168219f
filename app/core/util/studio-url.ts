/** Whether a router URL or location path is the studio's edit page. A query that merely mentions it doesn't count. */
export const isStudioUrl = (url: string): boolean => /^\/studio\/edit(?:[/?#;]|$)/.test(url);
