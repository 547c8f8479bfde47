export const accountTexts = {
  "Anmeldung wird geprüft ...": "Checking your sign-in ...",

  // Signing in
  "Drinnen fahren, draußen erleben.": "Ride indoors, feel the outdoors.",
  "Willkommen bei Tarnwell": "Welcome to Tarnwell",
  "Konto anlegen": "Create account",
  "Passwort vergessen": "Forgotten password",
  "Mit deinem Konto fährst du mit Freunden und hast Erfolge und Einstellungen auf allen Geräten.":
    "With your account you ride with friends and have achievements and settings on all your devices.",
  "Bitte melde dich erneut an.": "Please sign in again.",
  "Ohne Internet geht es bis zu 7 Tage. Bitte verbinde dich und melde dich an.":
    "It works without internet for up to 7 days. Please connect and sign in.",
  "Gib deine E-Mail ein. Wir schicken dir einen Link zum Zurücksetzen.":
    "Enter your email. We will send you a link to reset your password.",
  Name: "Name",
  "Sehen andere bei gemeinsamen Fahrten.": "Others see it on rides together.",
  "E-Mail": "Email",
  Passwort: "Password",
  "Mindestens 10 Zeichen.": "At least 10 characters.",
  Zeigen: "Show",
  Verbergen: "Hide",
  "Passwort vergessen?": "Forgot your password?",
  "Mit dem Anlegen des Kontos gelten die": "By creating an account you accept the",
  Nutzungsbedingungen: "Terms of use",
  "Bitte warten ...": "Please wait ...",
  "Mail senden": "Send email",
  "Jetzt anmelden": "Sign in",
  "Noch kein Konto?": "No account yet?",
  "Neues Konto": "New account",
  "Schon ein Konto?": "Already have an account?",
  "Zur Anmeldung": "Go to sign-in",
  Startseite: "Home page",
  Datenschutz: "Privacy",
  Impressum: "Legal notice",

  // What riders type
  "Bitte gib eine gültige E-Mail an.": "Please enter a valid email.",
  "Der Name braucht 2 bis 24 Zeichen.": "The name needs 2 to 24 characters.",
  "Das Passwort braucht mindestens 10 Zeichen und darf nicht die E-Mail sein.":
    "The password needs at least 10 characters and must not be your email.",
  "Bitte gib dein Passwort ein.": "Please enter your password.",
  "Wenn es ein Konto gibt, kommt gleich eine Mail.": "If there is an account, an email is on its way.",
  "Dieser Server verschickt keine Mails. Wer ihn betreibt, hat den Link für dich, wenn es ein Konto gibt.":
    "This server sends no emails. Whoever runs it has the link for you, if there is an account.",

  // What the service answers
  "Bitte prüfe deine Eingaben.": "Please check your details.",
  "Für diese E-Mail gibt es schon ein Konto.": "There is already an account for this email.",
  "Dieses Passwort ist zu leicht zu erraten. Bitte ein anderes wählen.":
    "This password is too easy to guess. Please choose another one.",
  "E-Mail oder Passwort stimmt nicht.": "Email or password is wrong.",
  "Zu viele Versuche. Bitte in 15 Minuten noch einmal.": "Too many attempts. Please try again in 15 minutes.",
  "Keine Verbindung. Bitte prüfe dein Internet.": "No connection. Please check your internet.",
  "Das hat nicht geklappt. Bitte später noch einmal.": "That did not work. Please try again later.",

  // Account card
  Offline: "Offline",
  "Deine Anmeldung ist abgelaufen. Bitte melde dich neu an, damit Erfolge und Einstellungen wieder abgeglichen werden.":
    "Your sign-in has expired. Please sign in again, so that achievements and settings are synced again.",
  "Neu anmelden": "Sign in again",
  "Gerade ohne Verbindung. Änderungen werden abgeglichen, sobald du wieder online bist.":
    "No connection right now. Changes will be synced as soon as you are online again.",
  "Nur mit Verbindung": "Only when connected",
  "E-Mail noch nicht bestätigt. Den Link findest du in der Mail von Tarnwell.":
    "Email not confirmed yet. You will find the link in the email from Tarnwell.",
  "Mail erneut senden": "Send email again",
  "Mail ist unterwegs. Bitte schau auch im Spam-Ordner.": "The email is on its way. Please check your spam folder too.",
  "E-Mail noch nicht bestätigt. Dieser Server verschickt keine Mails. Wer ihn betreibt, hat den Link für dich.":
    "Email not confirmed yet. This server sends no emails. Whoever runs it has the link for you.",
  "Neuen Link anfordern": "Request a new link",
  "Ein neuer Link ist da. Wer den Server betreibt, hat ihn für dich.":
    "There is a new link. Whoever runs the server has it for you.",
  "Dein Name": "Your name",
  Speichern: "Save",
  "Andere Fahrer sehen deinen Namen bei gemeinsamen Fahrten.": "Other riders see your name on rides together.",
  "Name gespeichert.": "Name saved.",
  "Nutzer und Server": "Users and server",
  Verwaltung: "Administration",
  "Auf diesem Gerät": "On this device",
  Abmelden: "Sign out",
  "Konto löschen": "Delete account",

  // Changing the password
  "Bisheriges Passwort": "Current password",
  "Neues Passwort": "New password",
  "Passwort ändern": "Change password",
  "Das bisherige Passwort stimmt nicht.": "The current password is wrong.",
  "Passwort geändert. Andere Geräte sind jetzt abgemeldet.": "Password changed. Other devices are now signed out.",

  // Deleting the account
  "Konto löschen?": "Delete account?",
  "Das ist endgültig. Gelöscht werden dein Konto mit allen Erfolgen, Einstellungen und der Strava-Verknüpfung sowie die Fahrten dieses Kontos auf diesem Gerät.":
    "This is final. It deletes your account with all achievements, settings and the Strava link, and this account's rides on this device.",
  "Passwort zur Bestätigung": "Password to confirm",
  "Endgültig löschen": "Delete for good",
  "Das Passwort stimmt nicht.": "The password is wrong.",

  // Administration
  "Kein Zugriff.": "No access.",
  "Stand {zeit}": "As of {zeit}",
  "Wird geladen ...": "Loading ...",
  Aktualisieren: "Refresh",
  Schließen: "Close",
  "Jetzt handeln": "Act now",
  "Im Blick behalten": "Keep an eye on it",
  "Alles im grünen Bereich": "Everything looks good",
  Kritisch: "Critical",
  Erhöht: "High",
  Gut: "Good",
  Nutzer: "Users",
  Konten: "Accounts",
  "24 Std.": "24 h",
  "7 Tage": "7 days",
  "30 Tage": "30 days",
  Neu: "New",
  Aktiv: "Active",
  "E-Mail bestätigt": "Email confirmed",
  Live: "Live",
  "Fahrer online": "Riders online",
  Räume: "Rooms",
  "Keine Live-Daten": "No live data",
  "Angemeldete Geräte": "Signed-in devices",
  Server: "Server",
  Auslastung: "Load",
  "{n} Kerne, 15 Min.: {p}": "{n} cores, 15 min: {p}",
  Arbeitsspeicher: "Memory",
  Speicherplatz: "Disk space",
  "{a} von {b}": "{a} of {b}",
  "Laufzeit Server": "Server uptime",
  "Laufzeit Dienst": "Service uptime",
  "Speicher Dienst": "Service memory",
  "{d} T {h} Std.": "{d} d {h} h",
  "{h} Std. {m} Min.": "{h} h {m} min",
};
