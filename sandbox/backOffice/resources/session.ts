import type { BackOffice } from "../BackOffice";
import { type Call, type Routes, refusal, tokenIn } from "../calls";
import { tokenOf } from "../integrity";
import type { User } from "../seed";
import { parameterList } from "./configuration";
import { keepNumber } from "./devices";

/** Signs operators in and out, and says who may allow what. */
export function session(routes: Routes, office: BackOffice): void {
  const known = (username: unknown, password: unknown) => {
    const user = office.user(username);
    return user?.password === password ? user : undefined;
  };
  const withToken = (call: Call, user: User) =>
    call.header("Authorization", `Bearer ${tokenOf(user.username, ++office.data.sessionCount)}`);

  routes.post("/signin-config", (call) => {
    const user = known(call.var.body.username, call.var.body.password);
    if (!user) return refusal(call, 403, "Usuário ou senha inválidos.");
    const { storeNumber, terminalNumber } = call.var.body;
    keepNumber(office, storeNumber, Number(terminalNumber));
    withToken(call, user);
    return call.json({
      user: withoutPassword(user),
      configAppData: parameterList(office),
      notifications: [],
    });
  });

  routes.post("/authorized-signin", (call) => {
    const { username, password, authUsername, authPassword, requiredPermissions } = call.var.body;
    const user = known(username, password);
    const authoriser = known(authUsername, authPassword);
    if (!user || !authoriser?.permissions.includes(requiredPermissions))
      return refusal(call, 403, "Autorização negada.");
    withToken(call, user);
    return call.json(withoutPassword(user));
  });

  routes.post("/password-change", (call) => {
    const { username, currentPassword, password } = call.var.body;
    const user = known(username, currentPassword);
    if (!user) return refusal(call, 403, "Senha atual inválida.");
    user.password = password;
    return call.json({});
  });

  for (const end of ["/signout", "/expired-session"])
    routes.post(end, (call) => {
      office.data.endedSessions.push(tokenIn(call));
      return call.json({});
    });

  routes.post("/user-auth-validation", (call) =>
    call.var.user?.username === call.var.body.username
      ? call.json({})
      : refusal(call, 403, "Sessão inválida. Entre novamente."),
  );

  routes.post("/v1/authorization", (call) => {
    const { username, password, requiredPermissions } = call.var.body;
    const user = known(username, password);
    if (!user) return refusal(call, 403, "Usuário ou senha inválidos.");
    const authorized = requiredPermissions.every((permission: string) =>
      user.permissions.includes(permission),
    );
    return call.json({ authorized, user: withoutPassword(user) });
  });

  routes.get("/v1/sox-info/login-messages", (call) => call.json(office.data.soxMessages));
}

function withoutPassword({ password: _, ...user }: User): Omit<User, "password"> {
  return user;
}
