import type { App } from "../app";
import { ExternalLink } from "./ExternalLink";

/** Decides whether the app may follow a link from another app. */
export class ExternalLoadingService {
  constructor(private readonly app: App) {}

  /** Throws with the reason when the app can't follow the link, or not now. */
  async validate(uri: string): Promise<void> {
    const link = new ExternalLink(uri);
    this.app.logService.info(`URI externa a ser validada: ${link}`);
    const refusal = this.terminalRefusal() ?? (uri ? linkRefusal(link) : "Requisição inválida!");
    if (refusal) throw new Error(refusal);
  }

  private terminalRefusal(): string | undefined {
    const { closingService, configService, paymentService, screens } = this.app;
    if (!configService.isConfigurationLoaded())
      return "A configuração deste dispositivo está incompleta! Favor realizar uma nova configuração!";
    const { host } = configService.config.quorwebservices;
    const known = configService.systemData.currentQuorWebservicesHost;
    if (host !== known)
      return `O host do Quor WebServices atual '${host}' difere da última configuração '${known}'.  Favor realizar uma reconfiguração.`;
    // Before the first sign-in there is no payment service.
    const isPaying = paymentService?.paymentInProgress() || closingService.hasStepsLeft;
    if (isPaying || screens.current?.state.disableExternalLoading)
      return "Não é permitido carregamento externo na tela atual!";
    return undefined;
  }
}

function linkRefusal(link: ExternalLink): string | undefined {
  const { externalOrderNumber, host, password, path, query, scheme, storeNumber, username } = link;
  if (scheme !== "nervatolmo") return `Protocolo inválido: '${scheme}'.`;
  if (host !== "quor") return `Host inválido: '${host}'.`;
  if (!path) return "Requisição inválida: ação remota não enviada!";
  if (!/^\/orderretrieval\/?$/.test(path)) return `Requisiçao inválida: ação remota desconhecida: '${path}'.`;
  if (!username || !password) return "Usuário / senha não enviados.";
  if (!query) return "Dados de busca não enviados!";
  if (!storeNumber) return "Número da loja não enviado!";
  if (!externalOrderNumber) return "Número do pedido externo não enviado!";
  return undefined;
}
