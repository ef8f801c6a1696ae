import type { CustomerForm } from "../../customer/form/CustomerForm";

/** Boxes for the messages that the customer allows the store to send to the address or phone above. */
export function ConsentBoxes({ form, field }: { form: CustomerForm; field: "email" | "phone" }) {
  const { consent } = form;
  if (!consent) return null;
  return (
    <>
      {consent.boxesOf(field).map((box) => (
        <label class="consent" key={box.label}>
          <input
            type="checkbox"
            disabled={!form.isReachableBy(field)}
            checked={consent.isTicked(box)}
            onChange={({ currentTarget }) => consent.tick(box, currentTarget.checked)}
          />
          {box.label}
        </label>
      ))}
    </>
  );
}
