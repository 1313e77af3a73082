/** First letters of a name's first and last word. */
export function getInitials(name: string | null | undefined) {
  const words = (name ?? '').trim().split(' ');
  const ends = words.length > 1 ? [words[0], words.at(-1)] : words;
  return ends
    .map((word) => [...(word ?? '')][0] ?? '')
    .join('')
    .toUpperCase();
}

export const avatarColors = [
  { bgColor: '#F7EDFD', color: '#A330E4', borderColor: '#EBD2F9' },
  { bgColor: '#F2FFEB', color: '#318500', borderColor: '#E5FFD6' },
  { bgColor: '#FFEBEB', color: '#E00000', borderColor: '#FFDDCC' },
  { bgColor: '#F3FBEE', color: '#43841F', borderColor: '#E0F5D6' },
  { bgColor: '#FFFCEB', color: '#857000', borderColor: '#FFF7CC' },
  { bgColor: '#EBF3FF', color: '#0068F5', borderColor: '#CCE2FF' },
  { bgColor: '#EBFFFF', color: '#008F8F', borderColor: '#CCFFFF' },
  { bgColor: '#FDEBFF', color: '#B200C2', borderColor: '#FBCCFF' },
  { bgColor: '#FFEBF8', color: '#B8007A', borderColor: '#FFCCEE' },
] as const;

/** Colours of an avatar; the same key (a name or e-mail address) always gives the same ones. */
export function getAvatarColors(key: string | null | undefined) {
  let sum = 0;
  for (let i = 0; i < (key?.length ?? 0); i++) sum += key!.charCodeAt(i);
  return avatarColors[sum % avatarColors.length]!;
}
