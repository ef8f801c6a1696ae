import { Banknote, CreditCard, Gift, type LucideIcon, Ticket } from "lucide-preact";
import type { ComponentChildren } from "preact";
import { formatMoney } from "../../foundation/money";
import { brandsIn, groupsBy, hasPaymentAuthorizerBrandName, sumValues } from "../../report/groups";
import type { SaleSummary } from "../../report/ReportService";

/** Icons by the code of the payment method. */
const icons: Record<number, LucideIcon> = { 1: Banknote, 9: CreditCard, 11: CreditCard, 1000: Gift };

interface Props {
  lines: SaleSummary[];
  withIcons?: boolean;
  /** Adds the total of the sales below their payment methods. */
  withSubtotal?: boolean;
  byBrand?: boolean | undefined;
}

/** Amounts by payment method: first those of sales, then all others. */
export function Takings({ lines, withSubtotal, ...habits }: Props) {
  const sales = lines.filter(({ sale }) => sale);
  const others = lines.filter(({ sale }) => !sale);
  return (
    <table class="takings">
      {sales.length > 0 && (
        <tbody>
          <Methods title="VENDAS" lines={sales} {...habits} />
          {withSubtotal && <Row name={<b>Subtotal</b>} lines={sales} />}
        </tbody>
      )}
      {others.length > 0 && (
        <tbody>
          <Methods title="OUTROS" lines={others} withIcons={habits.withIcons} />
        </tbody>
      )}
    </table>
  );
}

function Methods({ byBrand, lines, title, withIcons }: Props & { title: string }) {
  return (
    <>
      <tr>
        <th colSpan={2}>{title}</th>
      </tr>
      {groupsBy(lines, "paymentMethodCode").map((group) => {
        const [{ paymentMethodCode: code, paymentMethodDescription: name }] = group as [SaleSummary];
        if (byBrand && group[0] && hasPaymentAuthorizerBrandName(group[0]))
          return <Brands key={code} name={name} lines={group} />;
        return <Row key={code} name={name} lines={group} icon={withIcons && (icons[code] ?? Ticket)} />;
      })}
    </>
  );
}

/** A payment method with cards of several brands. */
function Brands({ lines, name }: { lines: SaleSummary[]; name: string }) {
  return (
    <>
      <tr>
        <td colSpan={2}>{name}</td>
      </tr>
      {brandsIn(lines).map(([brand, ofBrand]) => (
        <Row key={brand} name={brand} lines={ofBrand} isPart />
      ))}
      <Row name="Subtotal" lines={lines} isPart />
    </>
  );
}

interface RowProps {
  name: ComponentChildren;
  lines: SaleSummary[];
  icon?: LucideIcon | false | undefined;
  isPart?: boolean;
}

function Row({ icon: Icon, isPart, lines, name }: RowProps) {
  return (
    <tr class={isPart ? "part" : undefined}>
      <td>
        {Icon && <Icon aria-hidden />} {name}
      </td>
      <td>{formatMoney(sumValues(lines))}</td>
    </tr>
  );
}
