interface Props {
  text: string;
  /** Digits alone. */
  highlight: string;
}

/** Marks every place of a number that holds the digits, whatever is written between them. */
export function HighlightText({ text, highlight }: Props) {
  if (!highlight) return text;
  const places = new RegExp(`(${highlight.split('').join('\\D*')})`);
  return text.split(places).map((piece, index) =>
    index % 2 === 0 ? (
      piece
    ) : (
      <mark key={index} style={{ backgroundColor: '#EBD2F9', color: 'inherit' }}>
        {piece}
      </mark>
    ),
  );
}
