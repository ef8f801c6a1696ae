/** Callbacks for events. Each id has only one: the last that was added. */
export class Observers<Event extends string> {
  private list: { id: string; callback: () => void; event: Event }[] = [];

  add(id: string, callback: () => void, event: Event): void {
    if (!id || !callback || !event) throw new Error("Observador inválido");
    this.list = [...this.list.filter((observer) => observer.id !== id), { id, callback, event }];
  }

  notify(event: Event): void {
    if (!event) throw new Error("Evento não definido");
    for (const observer of this.list) if (observer.event === event) observer.callback();
  }
}
