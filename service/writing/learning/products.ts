// Tables of numbers, and the sums of products of which nearly all work of a large network consists.

/** Numbers in rows that follow each other. */
export interface Table {
  columns: number;
  values: Float32Array;
}

export const rowsOf = ({ columns, values }: Table): number => values.length / columns;

export const emptyTable = (rows: number, columns: number): Table => ({
  columns,
  values: new Float32Array(rows * columns),
});

/** Row of a table, as a table with the same numbers. */
export const rowAt = ({ columns, values }: Table, row: number): Table => ({
  columns,
  values: values.subarray(row * columns, (row + 1) * columns),
});

/**
 * Adds to each row of `sums` all rows of `table`, as often as the same row of `times` says. What counts 0 times is passed over, and
 * the others are added by fours, which takes half the time.
 */
export function addProducts(sums: Table, times: Table, table: Table): void {
  const { columns, values } = table;
  const { columns: count, values: factors } = times;
  const result = sums.values;
  const rows = rowsOf(times);
  const met = new Int32Array(count);
  for (let row = 0; row < rows; row++) {
    const [to, from] = [row * columns, row * count];
    let length = 0;
    for (let place = 0; place < count; place++) if (factors[from + place] !== 0) met[length++] = place;
    let next = 0;
    for (; next + 3 < length; next += 4) {
      const [atA, atB, atC, atD] = [met[next]!, met[next + 1]!, met[next + 2]!, met[next + 3]!];
      const [a, b, c, d] = [
        factors[from + atA]!,
        factors[from + atB]!,
        factors[from + atC]!,
        factors[from + atD]!,
      ];
      const [rowA, rowB, rowC, rowD] = [atA * columns, atB * columns, atC * columns, atD * columns];
      for (let column = 0; column < columns; column++)
        result[to + column]! +=
          a * values[rowA + column]! +
          b * values[rowB + column]! +
          c * values[rowC + column]! +
          d * values[rowD + column]!;
    }
    for (; next < length; next++) {
      const factor = factors[from + met[next]!]!;
      const at = met[next]! * columns;
      for (let column = 0; column < columns; column++) result[to + column]! += factor * values[at + column]!;
    }
  }
}

/** The same numbers, with rows as columns. */
export function turn(table: Table): Table {
  const { columns, values } = table;
  const rows = rowsOf(table);
  const turned = emptyTable(columns, rows);
  for (let row = 0; row < rows; row++)
    for (let column = 0; column < columns; column++)
      turned.values[column * rows + row] = values[row * columns + column]!;
  return turned;
}

/** The same rows from the last to the first. */
export function reverse(table: Table): Table {
  const reversed = emptyTable(rowsOf(table), table.columns);
  const last = rowsOf(table) - 1;
  for (let row = 0; row <= last; row++)
    reversed.values.set(rowAt(table, last - row).values, row * table.columns);
  return reversed;
}
