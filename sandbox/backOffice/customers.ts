import type { CartCustomer } from "../../src/customer/CartCustomer";

/** The people who buy here; the README tells what is special about each. */
export function customers(): CartCustomer[] {
  return [
    {
      customerId: "C1",
      documentType: "CPF",
      document: "52998224725",
      name: "Cliente Exemplo",
      email: "cliente@example.com",
      cardNumber: "6060110000000017",
      processor: "1",
      offerCustomerInsurance: true,
      avaliableCredit: 1500,
      loyaltyPrograms: [{ name: "Clube Halvix", category: "Ouro", points: 120 }],
      address: {
        zipCode: "01310100",
        addressName: "Avenida Paulista",
        addressNumber: "1500",
        neighborhood: "Bela Vista",
        city: "São Paulo",
        cityCode: "3550308",
        state: "SP",
        phone: "11987654321",
      },
    },
    {
      customerId: "C2",
      documentType: "CPF",
      document: "11144477735",
      name: "Fábio Funcionário",
      email: "familia@example.com",
      employee: true,
      registration: "3050",
      address: { city: "São Paulo", state: "SP", phone: "11912345678" },
    },
    {
      customerId: "C3",
      documentType: "CPF",
      document: "12345678909",
      name: "Maria Aparecida da Conceição Albuquerque de Vasconcelos Figueiredo",
      email: "familia@example.com",
      address: { city: "São Paulo", state: "SP" },
    },
    {
      customerId: "C4",
      documentType: "CPF",
      document: "98765432100",
      name: "Rui de Oliveira",
      address: { zipCode: "22040002", city: "Rio de Janeiro", cityCode: "3304557", state: "RJ" },
    },
    {
      customerId: "C5",
      documentType: "CNPJ",
      document: "11444777000161",
      name: "Padaria Pão Nosso Ltda.",
      email: "compras@example.com",
      stateRegistration: "110042490114",
      address: {
        zipCode: "01310100",
        addressName: "Avenida Paulista",
        addressNumber: "910",
        neighborhood: "Bela Vista",
        city: "São Paulo",
        cityCode: "3550308",
        state: "SP",
        phone: "1132654321",
      },
    },
    {
      customerId: "C6",
      documentType: "CPF",
      document: "39053344705",
      name: "Olívia Operadora",
      email: "olivia@example.com",
    },
  ];
}
