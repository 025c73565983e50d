import {
  Circle,
  Diamond,
  Flashlight,
  Hand,
  Highlighter,
  MousePointer2,
  MoveUpRight,
  Pencil,
  Slash,
  Square,
  Type,
} from 'lucide-react'
import type { Icon } from '@/ui/icon'
import type { Tool } from '../model/presets'

/** In groups, as the panel shows them. */
export const toolGroups: { id: Tool; labelKey: string; icon: Icon }[][] = [
  [
    { id: 'v', labelKey: 'diagramEditor.toolSelect', icon: MousePointer2 },
    { id: 'h', labelKey: 'diagramEditor.toolPan', icon: Hand },
  ],
  [
    { id: 'r', labelKey: 'diagramEditor.toolRect', icon: Square },
    { id: 'd', labelKey: 'diagramEditor.toolDiamond', icon: Diamond },
    { id: 'e', labelKey: 'diagramEditor.toolEllipse', icon: Circle },
    { id: 'a', labelKey: 'diagramEditor.toolArrow', icon: MoveUpRight },
    { id: 'l', labelKey: 'diagramEditor.toolLine', icon: Slash },
    { id: 't', labelKey: 'diagramEditor.toolText', icon: Type },
  ],
  [
    { id: 'p', labelKey: 'diagramEditor.toolBrush', icon: Pencil },
    { id: 'm', labelKey: 'diagramEditor.toolHighlighter', icon: Highlighter },
  ],
  [{ id: 'laser', labelKey: 'diagramEditor.toolLaser', icon: Flashlight }],
]
