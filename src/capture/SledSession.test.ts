import { describe, expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { ALARM_OFF, ALARM_ON, epcOf, type SimulatedSled } from "../../sandbox/devices/simulatedSled";
import { popupOf } from "../../sandbox/operator";
import { World } from "../../sandbox/world";
import type { SledReading } from "../platform/sled";
import { Visit } from "../shell/Visit";
import { withHeader } from "./epc";
import { SledSession } from "./SledSession";

function open(world = new World("Android")) {
  const visit = new Visit(world.clock);
  return { ...world, world, visit, session: new SledSession(world.app, visit) };
}

/** Lays goods with these tags within the sled's reach. */
function lay({ sled }: World, ...epcs: string[]): string[] {
  sled.tags = epcs.map((epc) => ({ epc, near: true }));
  return epcs;
}

describe("reading", () => {
  test("hands over a tag once while it waits, one after another, and goes on after a failure", async () => {
    const { clock, session, sled, world } = open();
    const [first = "", second = ""] = lay(world, epcOf("1001", 1), epcOf("1001", 2));
    const read: string[] = [];
    let end = () => {};
    await session.read("SLED_RFID", async ({ raw }) => {
      read.push(raw);
      await new Promise<void>((resolve) => {
        end = resolve;
      });
      throw new Error("Não encontrado.");
    });
    sled.press();
    await clock.advance(20_000);
    sled.release();
    expect(read).toEqual([first]);
    end();
    await settled();
    expect(read).toEqual([first, second]);
    end();
    await settled();
    expect(read).toEqual([first, second]);
  });

  test("hands over every barcode, twice the same one too, unless those that come too early are to be lost", async () => {
    const { session, sled } = open();
    const read: string[] = [];
    const onRead = async ({ raw }: SledReading) => {
      await settled();
      read.push(raw);
    };
    await session.read("SLED_SCANNER", onRead);
    for (const code of ["0789", "0789", "2"]) sled.scan(code);
    for (let time = 0; time < 3; time++) await settled();
    await session.read("ANDROID_SCANNER", onRead, { drop: true });
    for (const code of ["3", "4"]) sled.scan(code);
    for (let time = 0; time < 3; time++) await settled();
    expect(read).toEqual(["0789", "0789", "2", "3"]);
  });

  test("is work, though nobody touches the screen", async () => {
    const { app, clock, session, sled } = open();
    let isOver = false;
    app.events.on("IdleTimeout", () => {
      isOver = true;
    });
    app.idleWatcher.watch();
    await session.read("SLED_SCANNER", () => {});
    for (let minutes = 0; minutes < 20; minutes += 9) {
      await clock.advance(9 * 60_000);
      sled.scan("1");
    }
    expect(isOver).toBe(false);
  });

  test.each<[Partial<SimulatedSled>, string]>([
    [{ isOn: false }, "-32"],
    [{ mood: "silent" }, "-32"],
    [{ mood: "late" }, "-32"],
    [{ mood: "refusing" }, "-7"],
  ])("fails with a sled that is %o, and takes the overlay along", async (state, errorCode) => {
    const { app, clock, session, sled } = open();
    Object.assign(sled, state);
    const failed = expect(session.read("SLED_RFID", () => {})).rejects.toMatchObject({ errorCode });
    expect(app.busy.text).toBe("Conectando ao Leitor RFID...");
    await clock.advance(30_000);
    await failed;
    expect([app.busy.text, session.reading]).toEqual([undefined, false]);
  });

  test("ends with the visit, also when the sled connects only then", async () => {
    const { app, clock, session, sled, visit, world } = open();
    sled.mood = "late";
    void session.read("SLED_RFID", () => {});
    await settled();
    visit.end();
    await settled();
    expect(app.busy.text).toBeUndefined();
    sled.mood = "ready";
    await clock.advance(60_000);
    expect(sled.reader).toBeUndefined();

    const next = open(world);
    const read: unknown[] = [];
    await next.session.read("SLED_RFID", ({ raw }) => {
      read.push(raw);
      next.visit.end();
    });
    const [first] = lay(world, epcOf("1"), epcOf("2"));
    sled.press();
    await clock.advance(1000);
    expect([read, sled.reader]).toEqual([[first], undefined]);
  });

  test("is over when the sled is taken off, and its trigger counts as released", async () => {
    const { session, sled } = open();
    const pressed: boolean[] = [];
    session.onTrigger((isPressed) => pressed.push(isPressed));
    await session.read("SLED_RFID", () => {});
    sled.press();
    expect([session.reading, session.triggerPressed]).toEqual([true, true]);
    sled.takeOff();
    expect([session.reading, session.triggerPressed]).toEqual([false, false]);
    expect(pressed).toEqual([true]);
    expect(await session.probe()).toBe(false);
    sled.putOn();
    expect(await session.probe()).toBe(true);
    await settled();
    expect(sled.reader).toBeUndefined();
  });
});

describe("rewriting", () => {
  /** Switches off the alarms of these tags once, and records the answers. */
  function pass(world: World, epcs: string[]) {
    const { session } = open(world);
    const told: [string, string][] = [];
    const end = session.rewrite(epcs, ALARM_OFF, (epc, status) => told.push([epc, status]));
    return { session, told, end };
  }

  test("tells each tag once; one out of reach is asked for by both headers from then on", async () => {
    const world = new World("Android");
    const { clock, sled } = world;
    const [near = "", far = ""] = lay(world, epcOf("1001", 1), epcOf("1001", 2));
    Object.assign(sled.tags[1] ?? {}, { near: false });
    const first = pass(world, [near, far]);
    await clock.advance(1000);
    await first.end;
    expect(first.told).toEqual([
      [near, "OK"],
      [far, "ERROR"],
    ]);
    expect([sled.reader, first.session.writing]).toEqual([undefined, false]);

    // The answer was lost, but the tag's header has changed.
    sled.tags = [{ epc: withHeader(far, ALARM_OFF), near: true }];
    const second = pass(world, [far]);
    await clock.advance(1000);
    await second.end;
    expect(second.told).toEqual([[far, "OK"]]);

    sled.tags = [];
    const third = pass(world, [far]);
    await clock.advance(200);
    expect(third.told).toEqual([]);
    await clock.advance(200);
    expect(third.told).toEqual([[far, "ERROR"]]);
  });

  test.each([
    ["taken off", 0, (sled: SimulatedSled) => sled.takeOff()],
    ["silent", 30_000, (sled: SimulatedSled) => Object.assign(sled, { mood: "silent" })],
  ])("ends with what it has when the sled is %s half-way", async (_what, wait, change) => {
    const world = new World("Android");
    const [first = "", second = ""] = lay(world, epcOf("1", 1), epcOf("1", 2));
    const { end, told } = pass(world, [first, second]);
    await world.clock.advance(250);
    change(world.sled);
    await world.clock.advance(wait);
    await end;
    expect(told).toEqual([[first, "OK"]]);
    expect(world.sled.tags.map(({ epc }) => epc)).toEqual([withHeader(first, ALARM_OFF), second]);
  });

  test("does not begin while the trigger is pressed, nor without a header", async () => {
    const world = new World("Android");
    const [epc = ""] = lay(world, epcOf("1"));
    world.sled.press();
    const { end, session } = pass(world, [epc]);
    await expect(end).rejects.toMatchObject({ errorCode: "-4" });
    expect(session.writing).toBe(false);
    world.sled.release();
    await session.rewrite([epc], "", () => {});
    expect(popupOf(world.app).request.message).toBe(
      "O alarme das etiquetas não está configurado nesta loja. Procure o suporte.",
    );
    expect(world.sled.tags[0]?.epc).toContain(ALARM_ON);
  });
});
