package app.tarnwell;

import android.content.Intent;
import android.os.Bundle;
import android.view.WindowManager;
import android.webkit.WebView;
import androidx.activity.OnBackPressedCallback;
import androidx.core.splashscreen.SplashScreen;
import com.getcapacitor.BridgeActivity;
import com.getcapacitor.WebViewListener;

/** The app's only window: it shows the program's page, and gives it the phone's abilities. */
public class MainActivity extends BridgeActivity {

    @Override
    protected void onCreate(Bundle savedState) {
        SplashScreen.installSplashScreen(this);
        if (savedState != null) forgetLink();
        registerPlugin(TarnwellIntro.class);
        registerPlugin(TarnwellLink.class);
        registerPlugin(TarnwellFiles.class);
        registerPlugin(TarnwellScreen.class);
        bridgeBuilder.addWebViewListener(
            new WebViewListener() {
                @Override
                public void onPageStarted(WebView page) {
                    // Whoever had asked for a lit screen is gone.
                    getWindow().clearFlags(WindowManager.LayoutParams.FLAG_KEEP_SCREEN_ON);
                }
            }
        );
        super.onCreate(savedState);
        getOnBackPressedDispatcher().addCallback(this, back);
    }

    /** The system had closed the app to save memory, and starts it again with the link of its first start. */
    private void forgetLink() {
        setIntent(new Intent(getIntent()).setData(null));
    }

    private final OnBackPressedCallback back = new OnBackPressedCallback(true) {
        @Override
        public void handleOnBackPressed() {
            WebView page = bridge == null ? null : bridge.getWebView();
            // Not canGoBack and goBack: they pass over pages that nobody has touched, and riders steer from the handlebar.
            if (page != null && page.copyBackForwardList().getCurrentIndex() > 0) page.evaluateJavascript("history.back()", null);
            else moveTaskToBack(true);
        }
    };
}
