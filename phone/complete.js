import { copyFileSync, existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'

/*
 * Completes the Android and Xcode projects that Capacitor has generated: adds the permissions, links and other settings that
 * the app and its plug-ins need, and changes defaults that would do harm. `npx cap sync` runs this script each time, so it
 * leaves alone what it has already changed.
 */

const here = import.meta.dirname
const app = `${here}/../android/app/src/main`
const xcode = `${here}/../ios/App`

/** Inserts each piece before the last line that contains `end`, unless the file already contains the piece's key. */
function insertBefore(path, end, pieces) {
  let text = readFileSync(path, 'utf8')
  for (const [key, piece] of Object.entries(pieces)) {
    const place = text.lastIndexOf('\n', text.lastIndexOf(end)) + 1
    if (!text.includes(key)) text = `${text.slice(0, place)}${piece}\n${text.slice(place)}`
  }
  writeFileSync(path, text)
}

function replaceInFile(path, old, by) {
  writeFileSync(path, readFileSync(path, 'utf8').replace(old, by))
}

// Android stores two things that would do harm when the member returns after Android has ended the app:
//
// - The link or push notification that started the app, which would open again.
// - The photo that the member has picked in the gallery, if that was open. Android hands it over under the number of that
//   gallery. The camera plug-in counts galleries from 0 again, and would crash or return the old photo as soon as it opens one with
//   the same number. So the old photo is dropped before that.
//
// And when somebody unplugs their headphones, Android expects the app to pause the music, which would otherwise go on aloud.
//
// The camera plug-in never deletes the photos that were taken in the app, although the app has its own copies of those that it
// still needs. They would slowly fill the phone.
const activity = `import android.content.BroadcastReceiver;
import android.content.Context;
import android.content.Intent;
import android.content.IntentFilter;
import android.media.AudioManager;
import android.os.Bundle;
import androidx.activity.result.contract.ActivityResultContracts;
import com.getcapacitor.BridgeActivity;
import java.io.File;

public class MainActivity extends BridgeActivity {
    private final BroadcastReceiver headphones = new BroadcastReceiver() {
        @Override
        public void onReceive(Context context, Intent intent) {
            if (getBridge() != null) getBridge().triggerWindowJSEvent("headphonesunplugged");
        }
    };

    @Override
    protected void onCreate(Bundle savedInstanceState) {
        boolean isOld = (getIntent().getFlags() & Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) != 0;
        if (isOld || savedInstanceState != null) setIntent(new Intent());
        super.onCreate(savedInstanceState);
        registerReceiver(headphones, new IntentFilter(AudioManager.ACTION_AUDIO_BECOMING_NOISY));
        deleteOldPhotos();
        if (savedInstanceState == null) return;
        for (int gallery = 0; gallery < 100; gallery++) {
            String key = "cap_activity_rq#" + gallery;
            getActivityResultRegistry().register(key, new ActivityResultContracts.StartActivityForResult(), result -> {});
        }
    }

    private void deleteOldPhotos() {
        File[] photos = new File(getExternalFilesDir(null), "Pictures").listFiles();
        if (photos == null) return;
        long yesterday = System.currentTimeMillis() - 24 * 3600_000;
        for (File photo : photos) if (photo.lastModified() < yesterday) photo.delete();
    }

    @Override
    public void onDestroy() {
        unregisterReceiver(headphones);
        super.onDestroy();
    }
}`

function completeAndroid() {
  const template = /import com\.getcapacitor\.BridgeActivity;\s+public class \w+ extends BridgeActivity \{\}/
  for (const path of readdirSync(`${app}/java`, { recursive: true }))
    if (path.endsWith('MainActivity.java')) replaceInFile(`${app}/java/${path}`, template, activity)
  // The app has no dark mode. With a theme that follows the phone's, the status bar's clock would be black on dark grey.
  replaceInFile(`${app}/res/values/styles.xml`, 'AppCompat.DayNight', 'AppCompat.Light')
  const manifest = `${app}/AndroidManifest.xml`
  // No backups: Android would copy the session to the member's Google account, and a reinstalled app would be signed in.
  replaceInFile(manifest, 'android:allowBackup="true"', 'android:allowBackup="false"')
  // Android 10 lets the app save downloads among the member's documents only with this setting.
  const legacy = 'android:requestLegacyExternalStorage'
  const text = readFileSync(manifest, 'utf8')
  if (!text.includes(legacy))
    writeFileSync(manifest, text.replace('<application', `<application\n        ${legacy}="true"`))
  const permission = (name, more = '') => `    <uses-permission android:name="android.permission.${name}"${more} />`
  const upToAndroid10 = ' android:maxSdkVersion="29"'
  copyFileSync(`${here}/notification.xml`, `${app}/res/drawable/notification.xml`)
  // Links such as aimwell://app/goal/7 open the app.
  insertBefore(manifest, '</activity>', {
    'android:scheme="aimwell"': `            <intent-filter>
                <action android:name="android.intent.action.VIEW" />
                <category android:name="android.intent.category.DEFAULT" />
                <category android:name="android.intent.category.BROWSABLE" />
                <data android:scheme="aimwell" />
            </intent-filter>`,
  })
  insertBefore(manifest, '</application>', {
    // The channel of push notifications for members who have turned off their sound (see `app/global/device/push.ts`).
    default_notification_channel_id: `        <meta-data android:name="com.google.firebase.messaging.default_notification_channel_id" android:value="silent" />`,
    default_notification_icon: `        <meta-data android:name="com.google.firebase.messaging.default_notification_icon" android:resource="@drawable/notification" />`,
    // For builds with the Facebook plug-in: Facebook must not learn what members do in the app.
    AutoLogAppEventsEnabled: `        <meta-data android:name="com.facebook.sdk.AutoLogAppEventsEnabled" android:value="false" />`,
    AdvertiserIDCollectionEnabled: `        <meta-data android:name="com.facebook.sdk.AdvertiserIDCollectionEnabled" android:value="false" />`,
    // Makes older phones install Android's photo picker.
    photopicker_activity: `        <service android:name="com.google.android.gms.metadata.ModuleDependencies" android:enabled="false" android:exported="false">
            <intent-filter>
                <action android:name="com.google.android.gms.metadata.MODULE_DEPENDENCIES" />
            </intent-filter>
            <meta-data android:name="photopicker_activity:0:required" android:value="" />
        </service>`,
  })
  insertBefore(manifest, '</manifest>', {
    // For places nearby, and their distances.
    ACCESS_COARSE_LOCATION: permission('ACCESS_COARSE_LOCATION'),
    ACCESS_FINE_LOCATION: permission('ACCESS_FINE_LOCATION'),
    // For uploads and downloads.
    READ_EXTERNAL_STORAGE: permission('READ_EXTERNAL_STORAGE', upToAndroid10),
    WRITE_EXTERNAL_STORAGE: permission('WRITE_EXTERNAL_STORAGE', upToAndroid10),
  })
}

/** The explanations that an iPhone shows when it asks the member for a permission. */
const photos = 'You can send photos from your library.'
const place = 'Aimwell shows places near you, and how far away they are.'
const reasons = {
  NSCameraUsageDescription: 'You can take photos to send them.',
  NSPhotoLibraryUsageDescription: photos,
  NSPhotoLibraryAddUsageDescription: photos,
  NSLocationWhenInUseUsageDescription: place,
  NSLocationAlwaysAndWhenInUseUsageDescription: place,
}

function completeIos() {
  insertBefore(`${xcode}/App/Info.plist`, '</dict>', {
    ...Object.fromEntries(
      Object.entries(reasons).map(([key, text]) => [`<key>${key}<`, `\t<key>${key}</key>\n\t<string>${text}</string>`]),
    ),
    // Without this, the music stops when the iPhone locks its screen, by default half a minute after the last touch.
    UIBackgroundModes: '\t<key>UIBackgroundModes</key>\n\t<array>\n\t\t<string>audio</string>\n\t</array>',
    // Shows downloaded documents in the app "Files".
    UIFileSharingEnabled: '\t<key>UIFileSharingEnabled</key>\n\t<true/>',
    LSSupportsOpeningDocumentsInPlace: '\t<key>LSSupportsOpeningDocumentsInPlace</key>\n\t<true/>',
    CFBundleURLTypes: `\t<key>CFBundleURLTypes</key>
	<array>
		<dict>
			<key>CFBundleURLName</key>
			<string>$(PRODUCT_BUNDLE_IDENTIFIER)</string>
			<key>CFBundleURLSchemes</key>
			<array>
				<string>aimwell</string>
			</array>
		</dict>
	</array>`,
  })
  const post = (name, value) => `        NotificationCenter.default.post(name: .${name}, object: ${value})`
  insertBefore(`${xcode}/App/AppDelegate.swift`, '}', {
    capacitorDidRegisterForRemoteNotifications: `
    func application(_ application: UIApplication, didRegisterForRemoteNotificationsWithDeviceToken deviceToken: Data) {
${post('capacitorDidRegisterForRemoteNotifications', 'deviceToken')}
    }`,
    capacitorDidFailToRegisterForRemoteNotifications: `
    func application(_ application: UIApplication, didFailToRegisterForRemoteNotificationsWithError error: Error) {
${post('capacitorDidFailToRegisterForRemoteNotifications', 'error')}
    }`,
  })
  // If the member starts the app by tapping a push, iOS may report the tap before Capacitor listens. So this reports it again.
  const scene = `${xcode}/App/SceneDelegate.swift`
  if (existsSync(scene)) {
    insertBefore(scene, 'import Capacitor', { 'import UserNotifications': 'import UserNotifications' })
    insertBefore(scene, 'SceneDelegateProxy.shared.scene(scene, willConnectTo', {
      notificationResponse: `        if let response = connectionOptions.notificationResponse,
           let bridge = (window?.rootViewController as? CAPBridgeViewController)?.bridge {
            bridge.notificationRouter.userNotificationCenter(.current(), didReceive: response) {}
        }
`,
    })
  }
  copyFileSync(`${here}/PrivacyInfo.xcprivacy`, `${xcode}/App/PrivacyInfo.xcprivacy`)
  const project = `${xcode}/App.xcodeproj/project.pbxproj`
  let text = readFileSync(project, 'utf8').replaceAll(
    'IPHONEOS_DEPLOYMENT_TARGET = 15.0',
    'IPHONEOS_DEPLOYMENT_TARGET = 15.5',
  )
  // Adds the privacy file to the project: next to each line about `config.xml`, which is bundled in the same way, there is
  // now one about the privacy file. The ids in these lines begin with "2FAD976", and the new ones with "2FAD977".
  if (!text.includes('PrivacyInfo'))
    text = text.replace(
      /^.*[ /]config\.xml .*\n/gm,
      line => line + line.replaceAll('config.xml', 'PrivacyInfo.xcprivacy').replaceAll('2FAD976', '2FAD977'),
    )
  writeFileSync(project, text)
}

if (existsSync(app)) completeAndroid()
if (existsSync(xcode)) completeIos()
