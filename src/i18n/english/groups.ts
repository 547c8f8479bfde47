export const groupTexts = {
};
