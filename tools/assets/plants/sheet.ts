export { showModels as sheet } from "../look/models";
