/** What our Java uses of Android, as far as a compiler has to know it. All other classes can be empty. */
export const phoneClasses: Readonly<Record<string, string>> = {
  "android.app.Activity": `class Activity extends android.content.Context {
    protected void onCreate(android.os.Bundle savedState) {}
    public android.content.Intent getIntent() { return null; }
    public void setIntent(android.content.Intent intent) {}
    public android.view.Window getWindow() { return null; }
    public boolean moveTaskToBack(boolean evenFromInside) { return true; }
    public final void runOnUiThread(Runnable action) {}
  }`,
  "android.app.PendingIntent": `class PendingIntent {
    public static final int FLAG_IMMUTABLE = 0;
    public static PendingIntent getBroadcast(android.content.Context context, int code, android.content.Intent intent, int flags) { return null; }
    public android.content.IntentSender getIntentSender() { return null; }
  }`,
  "android.content.ActivityNotFoundException": "class ActivityNotFoundException extends RuntimeException {}",
  "android.content.BroadcastReceiver":
    "abstract class BroadcastReceiver { public abstract void onReceive(Context context, Intent intent); }",
  "android.content.ClipData":
    "class ClipData { public static ClipData newRawUri(CharSequence label, android.net.Uri uri) { return null; } }",
  "android.content.ContentResolver": `class ContentResolver {
    public java.io.OutputStream openOutputStream(android.net.Uri uri, String mode) throws java.io.FileNotFoundException { return null; }
  }`,
  "android.content.Context": `class Context {
    public java.io.File getCacheDir() { return null; }
    public ContentResolver getContentResolver() { return null; }
    public String getPackageName() { return null; }
    public <T> T getSystemService(Class<T> service) { return null; }
    public void unregisterReceiver(BroadcastReceiver receiver) {}
  }`,
  "android.content.Intent": `class Intent {
    public static final int FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY = 0, FLAG_GRANT_READ_URI_PERMISSION = 0;
    public static final String ACTION_CREATE_DOCUMENT = "", ACTION_SEND = "", CATEGORY_OPENABLE = "", EXTRA_STREAM = "", EXTRA_SUBJECT = "", EXTRA_TITLE = "";
    public static Intent createChooser(Intent target, CharSequence title, IntentSender sender) { return null; }
    public Intent(String action) {}
    public Intent(Intent other) {}
    public Intent addCategory(String category) { return this; }
    public Intent addFlags(int flags) { return this; }
    public android.net.Uri getData() { return null; }
    public String getDataString() { return null; }
    public int getFlags() { return 0; }
    public Intent putExtra(String name, String value) { return this; }
    public Intent putExtra(String name, android.os.Parcelable value) { return this; }
    public void setClipData(ClipData clip) {}
    public Intent setData(android.net.Uri data) { return this; }
    public Intent setPackage(String name) { return this; }
    public Intent setType(String type) { return this; }
  }`,
  "android.content.IntentFilter": "class IntentFilter { public IntentFilter(String action) {} }",
  "android.content.IntentSender": "class IntentSender {}",
  "android.media.AudioManager":
    "class AudioManager { public static final int RINGER_MODE_NORMAL = 0; public int getRingerMode() { return 0; } }",
  "android.net.Uri": "abstract class Uri implements android.os.Parcelable {}",
  "android.os.Parcelable": "interface Parcelable {}",
  "android.provider.DocumentsContract": `class DocumentsContract {
    public static boolean deleteDocument(android.content.ContentResolver resolver, android.net.Uri file) throws java.io.FileNotFoundException { return true; }
  }`,
  "android.util.Base64":
    "class Base64 { public static final int DEFAULT = 0; public static byte[] decode(String text, int flags) { return null; } }",
  "android.view.View": "class View { public boolean postDelayed(Runnable action, long delayMs) { return true; } }",
  "android.view.Window": "class Window { public void addFlags(int flags) {} public void clearFlags(int flags) {} }",
  "android.view.WindowManager":
    "interface WindowManager { class LayoutParams { public static final int FLAG_KEEP_SCREEN_ON = 0; } }",
  "android.webkit.ValueCallback": "interface ValueCallback<T> { void onReceiveValue(T value); }",
  "android.webkit.WebBackForwardList": "abstract class WebBackForwardList { public abstract int getCurrentIndex(); }",
  "android.webkit.WebView": `class WebView extends android.view.View {
    public WebBackForwardList copyBackForwardList() { return null; }
    public void evaluateJavascript(String script, ValueCallback<String> onResult) {}
  }`,
  "androidx.activity.OnBackPressedCallback": `abstract class OnBackPressedCallback {
    public OnBackPressedCallback(boolean isEnabled) {}
    public abstract void handleOnBackPressed();
  }`,
  "androidx.activity.OnBackPressedDispatcher": `class OnBackPressedDispatcher {
    public void addCallback(androidx.lifecycle.LifecycleOwner owner, OnBackPressedCallback callback) {}
  }`,
  "androidx.activity.result.ActivityResult":
    "class ActivityResult { public android.content.Intent getData() { return null; } }",
  "androidx.appcompat.app.AppCompatActivity": `class AppCompatActivity extends android.app.Activity implements androidx.lifecycle.LifecycleOwner {
    public final androidx.activity.OnBackPressedDispatcher getOnBackPressedDispatcher() { return null; }
  }`,
  "androidx.core.content.ContextCompat": `class ContextCompat {
    public static final int RECEIVER_NOT_EXPORTED = 0;
    public static android.content.Intent registerReceiver(
      android.content.Context context, android.content.BroadcastReceiver receiver, android.content.IntentFilter filter, int flags) { return null; }
  }`,
  "androidx.core.content.FileProvider": `class FileProvider {
    public static android.net.Uri getUriForFile(android.content.Context context, String authority, java.io.File file) { return null; }
  }`,
  "androidx.core.splashscreen.SplashScreen":
    "class SplashScreen { public static SplashScreen installSplashScreen(android.app.Activity activity) { return null; } }",
  "androidx.lifecycle.LifecycleOwner": "interface LifecycleOwner {}",
};
