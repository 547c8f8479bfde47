/** Dusk over the hills, for any place whose picture is missing. It fills the positioned element that holds it. */
export function Hills() {
  return (
    <svg className="hills" viewBox="0 0 1600 600" preserveAspectRatio="xMaxYMax slice" aria-hidden="true">
      <path className="far" d="M0 390C150 330 260 290 420 330S640 400 800 330 1010 190 1150 240 1400 360 1600 270V600H0Z" />
      <path className="middle" d="M0 440C190 400 330 380 520 430S820 480 980 400 1300 310 1600 400V600H0Z" />
      <path className="near" d="M0 530C260 490 520 540 760 520S1060 405 1215 402 1460 470 1600 450V600H0Z" />
      <path
        className="road"
        d="M1136 612C1119 603 1022 574 1033 556C1044 538 1156 517 1202 502C1248 487 1305 478 1309 468C1313 458 1249 448 1227 440C1205 432 1181 426 1178 420C1175 414 1204 407 1210 404L1215 404C1211 407 1186 414 1192 420C1198 426 1227 432 1253 440C1280 448 1349 458 1351 468C1354 478 1304 487 1268 502C1232 517 1134 538 1137 556C1140 574 1260 603 1284 612Z"
      />
    </svg>
  );
}
