package app.tarnwell;

import android.app.PendingIntent;
import android.content.ActivityNotFoundException;
import android.content.BroadcastReceiver;
import android.content.ClipData;
import android.content.Context;
import android.content.Intent;
import android.content.IntentFilter;
import android.net.Uri;
import android.os.Bundle;
import android.provider.DocumentsContract;
import android.util.Base64;
import androidx.activity.result.ActivityResult;
import androidx.core.content.ContextCompat;
import androidx.core.content.FileProvider;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.ActivityCallback;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.io.File;
import java.io.FileOutputStream;
import java.io.IOException;
import java.io.OutputStream;

/** Hands files of the page to a place that the rider chooses, or to another app. Calls carry `name`, `mime` and `data` in base64. */
@CapacitorPlugin(name = "TarnwellFiles")
public class TarnwellFiles extends Plugin {

    private static final String appChosen = "app.tarnwell.APP_CHOSEN";
    /** The news of the choice may come a little after the end of the share sheet. */
    private static final int newsMs = 500;

    private volatile boolean isChosen;
    private final BroadcastReceiver onChosen = new BroadcastReceiver() {
        @Override
        public void onReceive(Context context, Intent intent) {
            isChosen = true;
        }
    };

    @Override
    public void load() {
        ContextCompat.registerReceiver(getContext(), onChosen, new IntentFilter(appChosen), ContextCompat.RECEIVER_NOT_EXPORTED);
    }

    @Override
    protected void handleOnDestroy() {
        getContext().unregisterReceiver(onChosen);
    }

    /** Nothing: the system ends apps that leave it more than a small note, and the last call has a whole file in it. */
    @Override
    protected Bundle saveInstanceState() {
        return null;
    }

    @PluginMethod
    public void save(PluginCall call) {
        Intent dialog = new Intent(Intent.ACTION_CREATE_DOCUMENT)
            .addCategory(Intent.CATEGORY_OPENABLE)
            .setType(call.getString("mime"))
            .putExtra(Intent.EXTRA_TITLE, call.getString("name"));
        open(call, dialog, "placeChosen");
    }

    @ActivityCallback
    private void placeChosen(PluginCall call, ActivityResult result) {
        Uri place = result.getData() == null ? null : result.getData().getData();
        if (place != null) bridge.execute(() -> write(call, place));
        else if (call != null) call.resolve(new JSObject().put("saved", false));
    }

    /** The system has made the file already, and an empty one is worse than none. There is no call when the app was closed meanwhile. */
    private void write(PluginCall call, Uri place) {
        try {
            if (call == null) throw new IOException("The app was closed before the file was written");
            try (OutputStream file = getContext().getContentResolver().openOutputStream(place, "wt")) {
                file.write(dataOf(call));
            }
            call.resolve(new JSObject().put("saved", true));
        } catch (IOException | RuntimeException error) {
            remove(place);
            if (call != null) call.reject(error.getMessage(), error);
        }
    }

    private void remove(Uri place) {
        try {
            DocumentsContract.deleteDocument(getContext().getContentResolver(), place);
        } catch (IOException | RuntimeException error) {
            // Some places let nobody remove files.
        }
    }

    @PluginMethod
    public void share(PluginCall call) {
        try {
            Uri file = FileProvider.getUriForFile(getContext(), getContext().getPackageName() + ".fileprovider", cached(call));
            String title = call.getString("title");
            Intent send = new Intent(Intent.ACTION_SEND)
                .setType(call.getString("mime"))
                .putExtra(Intent.EXTRA_STREAM, file)
                .putExtra(Intent.EXTRA_SUBJECT, title)
                .addFlags(Intent.FLAG_GRANT_READ_URI_PERMISSION);
            send.setClipData(ClipData.newRawUri(title, file));
            Intent news = new Intent(appChosen).setPackage(getContext().getPackageName());
            PendingIntent chosen = PendingIntent.getBroadcast(getContext(), 0, news, PendingIntent.FLAG_IMMUTABLE);
            isChosen = false;
            open(call, Intent.createChooser(send, title, chosen.getIntentSender()), "sheetClosed");
        } catch (IOException | RuntimeException error) {
            call.reject(error.getMessage(), error);
        }
    }

    @ActivityCallback
    private void sheetClosed(PluginCall call, ActivityResult result) {
        // The result is always "cancelled", whatever the rider did.
        if (call != null) bridge.getWebView().postDelayed(() -> call.resolve(new JSObject().put("shared", isChosen)), newsMs);
    }

    private void open(PluginCall call, Intent intent, String callback) {
        try {
            startActivityForResult(call, intent, callback);
        } catch (ActivityNotFoundException error) {
            call.reject(error.getMessage(), error);
        }
    }

    /** In the only folder that other apps may be led into. The system clears it when it needs the space. */
    private File cached(PluginCall call) throws IOException {
        File folder = new File(getContext().getCacheDir(), "shared");
        folder.mkdirs();
        File file = new File(folder, new File(call.getString("name")).getName());
        try (OutputStream out = new FileOutputStream(file)) {
            out.write(dataOf(call));
        }
        return file;
    }

    private static byte[] dataOf(PluginCall call) {
        return Base64.decode(call.getString("data"), Base64.DEFAULT);
    }
}
