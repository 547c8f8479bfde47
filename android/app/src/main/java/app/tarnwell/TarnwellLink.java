package app.tarnwell;

import android.content.Intent;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.annotation.CapacitorPlugin;

/** Hands on the links that open the app, the one of its start too. */
@CapacitorPlugin(name = "TarnwellLink")
public class TarnwellLink extends Plugin {

    @Override
    protected void handleOnNewIntent(Intent intent) {
        // The list of recent apps starts the app with its last link once more.
        boolean isOld = (intent.getFlags() & Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) != 0;
        if (isOld || intent.getData() == null) return;
        notifyListeners("link", new JSObject().put("url", intent.getDataString()), true);
    }
}
