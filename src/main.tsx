import { openPage } from "./page";
import { browserPlatform } from "./platform/browser/browserPlatform";

browserPlatform().then(openPage);
