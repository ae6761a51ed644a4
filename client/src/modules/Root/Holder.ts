/** The one instance of the page, made when somebody first asks for it. */
export class Holder<Instance extends object> {
  private instance: Instance | null = null;

  constructor(private readonly create: () => Instance) {}

  getInstance(): Instance {
    this.instance ??= this.create();
    return this.instance;
  }

  /** The next who asks gets a fresh one. */
  dispose() {
    const { instance } = this;
    if (instance && 'dispose' in instance) (instance as { dispose(): void }).dispose();
    this.instance = null;
  }
}
