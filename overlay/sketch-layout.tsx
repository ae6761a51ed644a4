import '#ui-kit/fonts.css';
import './sketch-layout.css';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { SketchLayoutApp } from './SketchLayoutApp.tsx';

const root = createRoot(document.getElementById('app')!);
// The host sends the tools as soon as the page has loaded, and somebody must hear them.
flushSync(() => root.render(<SketchLayoutApp />));
