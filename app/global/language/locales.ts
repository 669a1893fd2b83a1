/** The date library's languages, each in a file of its own. */
export default import.meta.glob<{ default: ILocale }>(['/node_modules/dayjs/esm/locale/*.js', '!**/en.js'])
