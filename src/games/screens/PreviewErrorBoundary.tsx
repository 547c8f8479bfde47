import { Component, type ReactNode } from "react";

interface Props {
  id: string;
  children: ReactNode;
}

/** Catches errors of a game's preview. Its tile then stays as it is. */
export class PreviewErrorBoundary extends Component<Props, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError = () => ({ hasFailed: true });

  override componentDidCatch(error: unknown): void {
    console.error(`Vorschau ${this.props.id}:`, error);
  }

  override render(): ReactNode {
    return this.state.hasFailed ? null : this.props.children;
  }
}
