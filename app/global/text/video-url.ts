export const isYoutubeVideoUrl = (text: string): boolean =>
  /^(?:https?:\/\/)?(?:www\.)?(?:youtu\.be\/|youtube\.com\/(?:embed\/|v\/|watch\?(?:.+&)?v=))[\w-]{11}\S*$/i.test(text)

export const isVimeoVideoUrl = (text: string): boolean => /\/\/(?:www\.)?vimeo\.com\/\d+(?:$|\/)/i.test(text)
