import { startHost } from '../../start.ts';
import { ElectronRuntime } from './ElectronRuntime.ts';

void startHost(new ElectronRuntime());
