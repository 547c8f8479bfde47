export const accountTexts = {
  "Anmeldung wird geprüft ...": "Checking your sign-in ...",
  "Willkommen bei Tarnwell": "Welcome to Tarnwell",
  "Bitte melde dich erneut an.": "Please sign in again.",
  "Bitte prüfe deine Eingaben.": "Please check your details.",
  "Für diese E-Mail gibt es schon ein Konto.": "There is already an account for this email.",
  "Dieses Passwort ist zu leicht zu erraten. Bitte ein anderes wählen.": "This password is too easy to guess. Please choose another one.",
  "E-Mail oder Passwort stimmt nicht.": "Email or password is wrong.",
  "Zu viele Versuche. Bitte in 15 Minuten noch einmal.": "Too many attempts. Please try again in 15 minutes.",
  "Keine Verbindung. Bitte prüfe dein Internet.": "No connection. Please check your internet.",
  "Das hat nicht geklappt. Bitte später noch einmal.": "That did not work. Please try again later.",
};
