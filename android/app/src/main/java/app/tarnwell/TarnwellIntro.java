package app.tarnwell;

import android.media.AudioManager;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;

/** Tells whether the phone may make a sound that nobody asked for. */
@CapacitorPlugin(name = "TarnwellIntro")
public class TarnwellIntro extends Plugin {

    @PluginMethod
    public void soundAllowed(PluginCall call) {
        // The volume tells nothing: it stays when the phone is set to silent.
        int ringerMode = getContext().getSystemService(AudioManager.class).getRingerMode();
        call.resolve(new JSObject().put("allowed", ringerMode == AudioManager.RINGER_MODE_NORMAL));
    }
}
