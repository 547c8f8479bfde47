import "./forms.css";

export interface FormNote {
  ok: boolean;
  text: string;
}

/** Result of a form. Screen readers announce a failure at once, and a success when they have finished speaking. */
export function FormMessage({ msg }: { msg: FormNote | null }) {
  return (
    msg && (
      <p className={`form-message ${msg.ok ? "ok" : "warn"}`} role={msg.ok ? "status" : "alert"}>
        {msg.text}
      </p>
    )
  );
}
