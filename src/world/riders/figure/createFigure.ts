import type { WorldProviders } from "../../view/providers";
import { RiderAvatar } from "./riderAvatar";

export const createFigure: WorldProviders["createFigure"] = (look, options) => new RiderAvatar(look, options);
