import { Component, type ReactNode } from "react";

interface Props {
  children: ReactNode;
  /** Shown in place of children that failed. Without it, they are missing for a moment and then rendered again. */
  instead?: ReactNode;
}

const againAfterMs = 2000;

/**
 * Error boundary: when its children fail to render, everything around them goes on. A ride, for example, only loses one
 * of its numbers.
 */
export class FaultGuard extends Component<Props, { hasFailed: boolean }> {
  override state = { hasFailed: false };
  #timer: ReturnType<typeof setTimeout> | undefined;

  static getDerivedStateFromError = () => ({ hasFailed: true });

  override componentDidCatch(): void {
    if (this.props.instead === undefined)
      this.#timer = setTimeout(() => this.setState({ hasFailed: false }), againAfterMs);
  }

  override componentWillUnmount(): void {
    clearTimeout(this.#timer);
  }

  override render(): ReactNode {
    return this.state.hasFailed ? this.props.instead : this.props.children;
  }
}
