/** Dusk over the hills, for any place whose picture is missing. It fills the positioned element that holds it. */
export function Hills() {
  return (
    <svg className="hills" viewBox="0 0 1600 600" preserveAspectRatio="xMaxYMax slice" aria-hidden="true">
      <circle className="sun" cx="1290" cy="322" r="58" />
      <path
        className="far"
        d="M0 420C150 380 260 350 420 385S660 440 810 385 1010 290 1130 322 1400 410 1600 345V600H0Z"
      />
      <path className="middle" d="M0 470C190 430 330 420 520 462S820 500 980 440 1300 392 1600 450V600H0Z" />
      <path className="near" d="M0 560C260 525 520 570 760 545S1060 467 1215 465 1460 520 1600 505V600H0Z" />
      <path
        className="road"
        d="M876 640C901 629 963 591 1023 572C1083 553 1193 540 1235 528C1277 516 1280 507 1275 500C1270 493 1221 488 1207 484C1193 480 1191 477 1191 474C1192 471 1207 467 1210 466L1214 466C1212 467 1199 471 1201 474C1203 477 1208 480 1225 484C1242 488 1294 493 1305 500C1316 507 1319 516 1289 528C1259 540 1168 553 1127 572C1086 591 1058 629 1044 640Z"
      />
    </svg>
  );
}
