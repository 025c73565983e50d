import { Component, type ErrorInfo, type ReactNode } from 'react'
import { translate } from '@/core/texts/text'
import { isMissingCode, reloadIfReachable } from '@/platform/missingCode'
import { LoadFailed } from './LoadFailed'

interface Props {
  /** Starts the line in the console, such as "[ReportsView] Render crash:". */
  logAs: string
  /** The title of the panel that takes the children's place. */
  title?: string
  /** Nothing takes their place: for what the application can do without. */
  silent?: boolean
  onFailure?: () => void
  /** Runs before the children are drawn again. */
  onRetry?: () => unknown
  children: ReactNode
}

/** Keeps a fault in drawing one part of the screen from taking down the rest. */
export class ErrorBoundary extends Component<Props, { failure: string | null }> {
  state = { failure: null }

  static getDerivedStateFromError(error: unknown) {
    return { failure: error instanceof Error ? error.message : String(error) }
  }

  componentDidCatch(error: unknown, { componentStack }: ErrorInfo) {
    if (isMissingCode(String(error))) console.warn('[App] code not fetched:', error)
    else console.error(this.props.logAs, error, componentStack)
    this.props.onFailure?.()
  }

  render() {
    const { failure } = this.state
    if (failure === null) return this.props.children
    if (this.props.silent) return null
    if (isMissingCode(failure))
      return <LoadFailed className="mt-16" text={translate('kit.missingCode')} onRetry={reloadIfReachable} />
    return (
      <LoadFailed
        className="panel m-4 border-danger"
        title={this.props.title}
        text={<code>{failure}</code>}
        onRetry={() => {
          this.props.onRetry?.()
          this.setState({ failure: null })
        }}
      />
    )
  }
}
