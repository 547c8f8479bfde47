import "./forms.css";

export interface FormNote {
  ok: boolean;
  text: string;
}

/** What came of a form: a success is announced in passing, a failure at once. */
export function FormMessage({ msg }: { msg: FormNote | null }) {
  return (
    msg && (
      <p className={`form-message ${msg.ok ? "ok" : "warn"}`} role={msg.ok ? "status" : "alert"}>
        {msg.text}
      </p>
    )
  );
}
