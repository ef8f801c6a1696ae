/** The device's settings, with their built-in values. */
export class BaseConfig {
  configLoaded = false;
  companyNumber = "";
  storeNumber = "";
  terminalNumber = "";
  quorwebservices = { host: "", port: 0, secure: true };
  // biome-ignore lint/suspicious/noExplicitAny: replaced by the full list of switches
  business: Record<string, any> = {};
}
