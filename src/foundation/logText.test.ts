import { expect, test } from "vitest";
import { failureText, logText, maskSecrets } from "./logText";

test.each([
  ['{"password":"a, b} c&d","user":"ana"}', '{"password": "*****","user":"ana"}'],
  ['{"password":"#1 \\"x\\" }","user":"ana"}', '{"password": "*****","user":"ana"}'],
  [
    '{"text":"{\\"senha\\":\\"12 34\\",\\"user\\":\\"ana\\"}"}',
    '{"text":"{\\"senha": "*****\\",\\"user\\":\\"ana\\"}"}',
  ],
  [
    JSON.stringify({ text: JSON.stringify({ senha: 'a"b\\', user: "ana" }) }),
    '{"text":"{\\"senha": "*****\\",\\"user\\":\\"ana\\"}"}',
  ],
  ['{"password":1234,"user":"ana"}', '{"password": "*****,"user":"ana"}'],
  ['{"password":"","user":"ana"}', '{"password":"","user":"ana"}'],
  ["user=ana&password=p.1-2&senha=x", 'user=ana&password": "*****&senha": "*****'],
  ["em https://quor:1@logs:9200;http://b/c@d", "em https://*****@logs:9200;http://b/c@d"],
  ["Informe a senha", "Informe a senha"],
  ["Usuário ou senha inválidos.", "Usuário ou senha inválidos."],
  ["Senha=1 mypassword=2", "Senha=1 mypassword=2"],
  ["Customer: [52998224725], NSU: [52998224726]", "Customer: [***982247**], NSU: [52998224726]"],
  ["CPF 529.982.247-25 não encontrado", "CPF ***.982.247-** não encontrado"],
  [
    "Aguarde o processamento do Voucher '700200000017' antes",
    "Aguarde o processamento do Voucher '0017' antes",
  ],
  ["Voucher 700200000017 já utilizado!", "Voucher 0017 já utilizado!"],
  ['{"voucherNumber":"P700200000017","value":12345}', '{"voucherNumber":"0017","value":12345}'],
  ["Vouchers: R$ 12345.6", "Vouchers: R$ 12345.6"],
])("secrets are hidden: %s", (text, masked) => {
  expect(maskSecrets(text)).toBe(masked);
});

const answer = {
  status: 403,
  statusText: "",
  headers: () => undefined,
  data: { message: "Não autorizado" },
  config: {
    method: "POST" as const,
    url: "https://retaguarda/v1/authorization?x=1",
    headers: { Authorization: "Bearer abc" },
    data: { authPassword: "1234" },
  },
};
const circle: unknown[] = [];
circle.push(circle);

test.each([
  ["a text", "Olá", "Olá"],
  ["nothing", null, ""],
  ["an error", new TypeError("sem rede"), "TypeError: sem rede"],
  [
    "errors and local times in a record",
    { at: new Date("2027-03-10T17:00:00Z"), why: new Error("x") },
    '{"at":"2027-03-10T14:00:00-03:00","why":"Error: x"}',
  ],
  [
    "secret settings",
    { httpsPassword: "1", triple_des_key: "2", port: 3 },
    '{"httpsPassword":"*****","triple_des_key":"*****","port":3}',
  ],
  ["the end of a card's number", { purchaseCardNumber: "6060110000000017" }, '{"purchaseCardNumber":"0017"}'],
  [
    "secret parameters",
    [{ fqdn: "calderine.business.triple-des-key", value: "1" }],
    '[{"fqdn":"calderine.business.triple-des-key","value":"*****"}]',
  ],
  [
    "an answer without its request",
    answer,
    '{"status":403,"method":"POST","url":"https://retaguarda/v1/authorization?x=1","data":{"message":"Não autorizado"}}',
  ],
  ["a document", { pdf: "A".repeat(5000) }, `{"pdf":"${"A".repeat(1000)}… (5000 caracteres)"}`],
  ["what refers to itself", circle, "[Array]"],
])("the log shows %s", (_what, value, text) => {
  expect(logText(value)).toBe(text);
});

test("a failed call is shown in one line", () => {
  const line = "POST https://retaguarda/v1/authorization ";
  expect(failureText(answer)).toBe(`${line}=> {"message":"Não autorizado"}`);
  expect(failureText({ ...answer, data: undefined })).toBe(line);
});
