interface Props {
  text: string;
  /** Only digits. */
  highlight: string;
}

/** Marks the wanted digits in a phone number, also across spaces and brackets. */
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
