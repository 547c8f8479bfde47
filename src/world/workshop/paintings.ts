import { facadePictures } from "../city/atlas/facadeAtlas";
import { modernPictures } from "../city/atlas/modernAtlas";
import { lockFence } from "../city/materials/bridge/lockFence";
import { pavingStones } from "../files/bakes/stones";
import { asphaltWear } from "../road/bakes/asphalt";
import { stonePictures } from "../scenery/stone/painting/paintCells";
import { worldImages } from "../terrain/surface/worldImages";

/** All that every ride draws with, in the order in which a world asks for it. */
export const paintings = [worldImages, asphaltWear, stonePictures, pavingStones, facadePictures, modernPictures, lockFence] as const;
