import { type ComponentType, createElement, type JSX, lazy, type ReactNode, Suspense, useState } from 'react';
import { ErrorBoundary } from 'react-error-boundary';
import { NotLoaded } from './not-loaded.tsx';

interface Surroundings {
  /** Stands there until the part has come. */
  waiting?: ReactNode;
  /** What the notice that it didn't come stands in. */
  frame?: (notice: ReactNode) => ReactNode;
}

interface Source {
  /** As the notice begins with it: "The calendar". */
  name: string;
  Part: ComponentType<object>;
}

/**
 * A part of a screen whose code is loaded when it is first shown. When it doesn't come, its place says so and offers to
 * try again, while all around it goes on.
 */
export function lazyPart<Props extends object>(load: () => Promise<ComponentType<Props>>, name: string) {
  const prepare = () =>
    lazy(async () => {
      try {
        return { default: (await load()) as ComponentType<object> };
      } catch (error) {
        // React remembers a failure for good; whoever tries next asks anew.
        source.Part = prepare();
        throw error;
      }
    });
  const source: Source = { name, Part: prepare() };
  return ({ waiting, frame, ...props }: Props & Surroundings): JSX.Element =>
    createElement(Place, { source, props, waiting, frame });
}

function Place({ source, props, waiting, frame }: Surroundings & { source: Source; props: object }) {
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
