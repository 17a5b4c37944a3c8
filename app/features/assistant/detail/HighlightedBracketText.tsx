/** Words in square brackets stand out. */
export function HighlightedBracketText({ children }: { children: string }) {
  // The parts that the expression catches come at every second place.
  const parts = children.split(/\[(.+?)\]/)
  return parts.map((part, index) =>
    index % 2 === 0 ? (
      part
    ) : (
      // biome-ignore lint/suspicious/noArrayIndexKey: the parts of one text keep their places
      <span key={index}>
        [<span className="regular13_D89B3D">{part}</span>]
      </span>
    ),
  )
}
