import { type ComponentType, createElement, type JSX, lazy, type ReactNode, Suspense, useState } from 'react';
import { ErrorBoundary } from 'react-error-boundary';
import { WaitingBar } from './loading.tsx';
import { NotLoaded } from './not-loaded.tsx';

interface Surroundings {
  /** Shown until the part has loaded. By default a bar at the top tells of the press that opened it. */
  waiting?: ReactNode;
  /** Wraps the notice that the part couldn't be loaded. */
  frame?: (notice: ReactNode) => ReactNode;
}

interface Source {
  /** Name at the beginning of the notice, such as "The calendar". */
  name: string;
  Part: ComponentType<object>;
}

/**
 * Makes a part of a screen whose code is loaded when it is first shown. If that fails, a notice in its place offers to
 * try again, and the rest of the screen keeps working.
 */
export function lazyPart<Props extends object>(load: () => Promise<ComponentType<Props>>, name: string) {
  const prepare = () =>
    lazy(async () => {
      try {
        return { default: (await load()) as ComponentType<object> };
      } catch (error) {
        // React never repeats a failed load, so the next try needs a new component.
        source.Part = prepare();
        throw error;
      }
    });
  const source: Source = { name, Part: prepare() };
  return ({ waiting, frame, ...props }: Props & Surroundings): JSX.Element =>
    createElement(Place, { source, props, waiting, frame });
}

/** Time in which most parts have loaded. */
const MOMENT_MS = 300;

function Place({
  source,
  props,
  waiting = <WaitingBar delay={MOMENT_MS} />,
  frame,
}: Surroundings & { source: Source; props: object }) {
  const [Part, setPart] = useState(() => source.Part);
  return (
    <ErrorBoundary
      onReset={() => setPart(() => source.Part)}
      fallbackRender={({ resetErrorBoundary }) => {
        const notice = (
          <NotLoaded message={`${source.name} couldn't be loaded.`} onRetry={resetErrorBoundary} />
        );
        return frame ? frame(notice) : notice;
      }}
    >
      <Suspense fallback={waiting}>
        <Part {...props} />
      </Suspense>
    </ErrorBoundary>
  );
}
