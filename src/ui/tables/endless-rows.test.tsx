// @vitest-environment happy-dom
import { act, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { EndlessRows } from './endless-rows.tsx';

test('paper has all rows that were read, and says that there are more', () => {
  render(
    <table>
      <EndlessRows
        rows={Array.from({ length: 40 }, (_, index) => ({ $id: `Person ${index}` }))}
        columns={[{ label: 'Name', width: '1fr', cell: ({ $id }) => $id }]}
        subject="persons"
        endText=""
        pageSize={40}
        hasNextPage
        hasNextPageFailed={false}
        isFetching={false}
        handleFetchNextPage={vi.fn()}
      />
    </table>,
  );
  act(() => void dispatchEvent(new Event('beforeprint')));
  const printed = screen.getAllByRole('row').map(({ textContent }) => textContent);
  expect(printed).toHaveLength(41);
  expect(printed.at(-1)).toMatch(/^There are more persons/);
});
