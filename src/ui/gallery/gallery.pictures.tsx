// Every building block at once, to look at and to copy from.
import { StrictMode, useState } from "react";
import { createRoot } from "react-dom/client";
import { AppBackdrop } from "../AppBackdrop";
import { Illustration } from "../Illustration";
import { NumberField } from "../NumberField";
import { ScreenHero } from "../ScreenHero";
import { Section } from "../Section";
import { SegmentedControl } from "../SegmentedControl";
import { StatusPill } from "../StatusPill";
import { StatValue } from "../StatValue";
import { TopBar } from "../TopBar";
import "../styles/index.css";

function Gallery() {
  const [gear, setGear] = useState("sim");
  const [mass, setMass] = useState(72.5);
  return (
    <div className="app">
      <AppBackdrop />
      <TopBar title="Bausteine" onBack={() => {}} right={<StatusPill state="connected" />} />
      <ScreenHero
        kicker="Radwelt"
        title="Strecken und freie Fahrt"
        sub="Fahre durch eine offene Welt mit Steigungen und deinem Geist."
      >
        <button type="button" className="btn primary">
          Losfahren
        </button>
        <button type="button" className="btn">
          Strecke wählen
        </button>
      </ScreenHero>

      <Section
        id="numbers"
        title="Diese Woche"
        right={
          <button type="button" className="btn ghost">
            Alle Fahrten
          </button>
        }
      >
        <div className="card stats">
          <StatValue label="Leistung" value={214} unit="W" />
          <StatValue label="Tempo" value="34,2" unit="km/h" />
          <StatValue label="Trittfrequenz" value={88} unit="U/min" />
          <StatValue label="Puls" value="-" unit="bpm" />
          <StatValue label="Fahrzeit" value="1:02:05" />
        </div>
      </Section>

      <Section id="devices" title="Deine Geräte">
        <div className="banner bad">
          <span>Gerät antwortet nicht. Näher herangehen und erneut versuchen.</span>
          <button type="button" className="btn">
            OK
          </button>
        </div>
        <div className="cards">
          {(["connected", "reconnecting", "error", "idle"] as const).map((state, i) => (
            <div key={state} className="card">
              <div className="row">
                <h2>{["Trainer", "Controller", "Pulsgurt", "Trittsensor"][i]}</h2>
                <StatusPill state={state} />
              </div>
              <p className="note">Steuert den Widerstand</p>
              <button type="button" className={`btn${i === 3 ? " primary" : ""}`} disabled={i === 1}>
                {state === "connected" ? "Trennen" : "Verbinden"}
              </button>
            </div>
          ))}
        </div>
      </Section>

      <Section id="controls" title="Fahren">
        <div className="card">
          <div className="row">
            <span>Fahrgefühl</span>
            <SegmentedControl
              label="Fahrgefühl"
              value={gear}
              onChange={setGear}
              options={[
                { value: "sim", label: "Natürlich" },
                { value: "erg", label: "Gleichmäßig" },
                { value: "gold", label: "Gold", hint: "Level 30", disabled: true },
              ]}
            />
          </div>
          <div className="row">
            <span>Grafik</span>
            <SegmentedControl
              label="Grafik"
              value="auto"
              onChange={() => {}}
              options={["Automatisch", "Niedrig", "Mittel", "Hoch", "Ultra"].map((label, i) => ({
                value: i === 0 ? "auto" : label,
                label,
              }))}
            />
          </div>
          <p className="note">
            Automatisch passt sich dem Gerät an. Ruckelt es, senkt die Fahrt die Grafik vorübergehend.
          </p>
          <div className="fields">
            <NumberField label="Gewicht" unit="kg" value={mass} min={40} max={200} onChange={setMass} />
            <div className="field">
              <label htmlFor="name">Name</label>
              <input id="name" type="text" placeholder="Wie heißt du?" />
            </div>
            <div className="field">
              <label htmlFor="mail">E-Mail</label>
              <input id="mail" type="email" defaultValue="kim@" aria-invalid="true" />
            </div>
            <div className="field">
              <label htmlFor="route">Strecke</label>
              <select id="route">
                <option>Spiegelsee</option>
              </select>
            </div>
          </div>
          <div className="row">
            <label htmlFor="volume">Musiklautstärke 20 %</label>
            <input id="volume" type="range" defaultValue={20} />
          </div>
          <label className="check">
            <input type="checkbox" defaultChecked />
            Angemeldet bleiben
          </label>
          <details>
            <summary>Erweitert</summary>
            <p className="note">Meist nicht nötig.</p>
          </details>
        </div>
      </Section>

      <Section id="buttons" title="Tasten">
        <div className="actions">
          <button type="button" className="btn primary">
            Start
          </button>
          <button type="button" className="btn nav-focus">
            Im Fokus
          </button>
          <button type="button" className="btn primary nav-focus">
            Start im Fokus
          </button>
          <button type="button" className="btn danger">
            Löschen
          </button>
          <button type="button" className="btn ghost">
            Abbrechen
          </button>
          <span className="spinner" />
        </div>
        <Illustration name="hinweise/offline" alt="" />
        <div className="dialog">
          <h2>Fahrt löschen?</h2>
          <p>Die Fahrt vom 3. Mai wird endgültig gelöscht. Das lässt sich nicht rückgängig machen.</p>
          <div className="actions">
            <button type="button" className="btn">
              Abbrechen
            </button>
            <button type="button" className="btn primary">
              Löschen
            </button>
          </div>
        </div>
      </Section>
    </div>
  );
}

document.documentElement.dataset.theme = location.search.slice(1) || "dark";
createRoot(document.getElementById("root")!).render(
  <StrictMode>
    <Gallery />
  </StrictMode>,
);
