import { useAccount } from "../session/useAccount";

export function AccountCard() {
  const { me } = useAccount();
  return me && <div className="card"><h2>{me.name}</h2></div>;
}
