import { useState } from "react";
import { translate, translateFormat } from "../../i18n/translate";
import { ConfirmDialog } from "../../ui/ConfirmDialog";
import { formatShortDate } from "../analysis/rideTexts";

interface Props {
  startedAt: number;
  /** Deletes the ride. Rejects when it is still there. */
  onDelete: () => Promise<void>;
}

export function DeleteRide({ startedAt, onDelete }: Props) {
  const [step, setStep] = useState<"asking" | "removing" | "failed">();
  const remove = async () => {
    setStep("removing");
    try {
      await onDelete();
    } catch (error) {
      console.warn("Fahrt nicht gelöscht", error);
      setStep("failed");
    }
  };
  const isRemoving = step === "removing";
  return (
    <div className="actions delete-ride">
      <button
        type="button"
        className="btn danger"
        aria-disabled={isRemoving}
        onClick={() => {
          if (!isRemoving) setStep("asking");
        }}
      >
        {translate(isRemoving ? "Bitte warten ..." : "Fahrt löschen")}
      </button>
      {step === "failed" && <p role="alert">{translate("Das hat nicht geklappt. Bitte noch einmal versuchen.")}</p>}
      {step === "asking" && (
        <ConfirmDialog
          title={translate("Fahrt löschen?")}
          confirm={translate("Löschen")}
          onConfirm={() => void remove()}
          onCancel={() => setStep(undefined)}
          text={translateFormat(
            "Die Fahrt vom {date} wird endgültig gelöscht. Das lässt sich nicht rückgängig machen.",
            { date: formatShortDate(startedAt) },
          )}
        />
      )}
    </div>
  );
}
