export { showDecor as sheet } from "../look/decor";
