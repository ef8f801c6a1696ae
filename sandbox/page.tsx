import { openPage } from "../src/page";
import { browserPlatform } from "../src/platform/browser/browserPlatform";

browserPlatform().then(openPage);
