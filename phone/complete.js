import { copyFileSync, existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'

/*
 * Adds to the phone projects what the app and its plug-ins need of them, and changes what would harm it. `npx cap sync`
 * runs this each time: what is done already stays as it is.
 */

const here = import.meta.dirname
const app = `${here}/../android/app/src/main`
const xcode = `${here}/../ios/App`

/** Puts lines before the last one that has `end`, each unless the file has its `key`. */
function add(path, end, pieces) {
  let text = readFileSync(path, 'utf8')
  for (const [key, piece] of Object.entries(pieces)) {
    const place = text.lastIndexOf('\n', text.lastIndexOf(end)) + 1
    if (!text.includes(key)) text = `${text.slice(0, place)}${piece}\n${text.slice(place)}`
  }
  writeFileSync(path, text)
}

function replace(path, old, by) {
  writeFileSync(path, readFileSync(path, 'utf8').replace(old, by))
}

// Android keeps the link or push that has started the app, and would open it once more whenever the member comes back
// after the app has ended.
const activity = `import android.content.Intent;
import android.os.Bundle;
import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {
    @Override
    protected void onCreate(Bundle savedInstanceState) {
        boolean isOld = (getIntent().getFlags() & Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) != 0;
        if (isOld || savedInstanceState != null) setIntent(new Intent());
        super.onCreate(savedInstanceState);
    }
}`

function completeAndroid() {
  const template = /import com\.getcapacitor\.BridgeActivity;\s+public class \w+ extends BridgeActivity \{\}/
  for (const path of readdirSync(`${app}/java`, { recursive: true }))
    if (path.endsWith('MainActivity.java')) replace(`${app}/java/${path}`, template, activity)
  // There is no dark look: on a phone that has one, the clock would be black on dark grey.
  replace(`${app}/res/values/styles.xml`, 'AppCompat.DayNight', 'AppCompat.Light')
  const manifest = `${app}/AndroidManifest.xml`
  // Android would copy the session into the member's Google account, and whoever installs the app again be signed in.
  replace(manifest, 'android:allowBackup="true"', 'android:allowBackup="false"')
  // On Android 10, downloads reach the member's documents only with this.
  const legacy = 'android:requestLegacyExternalStorage'
  const text = readFileSync(manifest, 'utf8')
  if (!text.includes(legacy))
    writeFileSync(manifest, text.replace('<application', `<application\n        ${legacy}="true"`))
  const permission = (name, more = '') => `    <uses-permission android:name="android.permission.${name}"${more} />`
  const upToAndroid10 = ' android:maxSdkVersion="29"'
  copyFileSync(`${here}/notification.xml`, `${app}/res/drawable/notification.xml`)
  // Links such as aimwell://app/goal/7 open the app.
  add(manifest, '</activity>', {
    'android:scheme="aimwell"': `            <intent-filter>
                <action android:name="android.intent.action.VIEW" />
                <category android:name="android.intent.category.DEFAULT" />
                <category android:name="android.intent.category.BROWSABLE" />
                <data android:scheme="aimwell" />
            </intent-filter>`,
  })
  add(manifest, '</application>', {
    // Members can silence pushes.
    default_notification_channel_id: `        <meta-data android:name="com.google.firebase.messaging.default_notification_channel_id" android:value="silent" />`,
    default_notification_icon: `        <meta-data android:name="com.google.firebase.messaging.default_notification_icon" android:resource="@drawable/notification" />`,
    // Where members can sign in with Facebook, it learns of nothing else that they do.
    AutoLogAppEventsEnabled: `        <meta-data android:name="com.facebook.sdk.AutoLogAppEventsEnabled" android:value="false" />`,
    AdvertiserIDCollectionEnabled: `        <meta-data android:name="com.facebook.sdk.AdvertiserIDCollectionEnabled" android:value="false" />`,
    // Older phones fetch the system's own list of photos.
    photopicker_activity: `        <service android:name="com.google.android.gms.metadata.ModuleDependencies" android:enabled="false" android:exported="false">
            <intent-filter>
                <action android:name="com.google.android.gms.metadata.MODULE_DEPENDENCIES" />
            </intent-filter>
            <meta-data android:name="photopicker_activity:0:required" android:value="" />
        </service>`,
  })
  add(manifest, '</manifest>', {
    // Places nearby, and distances.
    ACCESS_COARSE_LOCATION: permission('ACCESS_COARSE_LOCATION'),
    ACCESS_FINE_LOCATION: permission('ACCESS_FINE_LOCATION'),
    // Uploads and downloads.
    READ_EXTERNAL_STORAGE: permission('READ_EXTERNAL_STORAGE', upToAndroid10),
    WRITE_EXTERNAL_STORAGE: permission('WRITE_EXTERNAL_STORAGE', upToAndroid10),
  })
}

/** What the phone tells the member when it asks for them. */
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
  add(`${xcode}/App/Info.plist`, '</dict>', {
    ...Object.fromEntries(
      Object.entries(reasons).map(([key, text]) => [`<key>${key}<`, `\t<key>${key}</key>\n\t<string>${text}</string>`]),
    ),
    // Downloaded documents are found in the app "Files".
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
  add(`${xcode}/App/AppDelegate.swift`, '}', {
    capacitorDidRegisterForRemoteNotifications: `
    func application(_ application: UIApplication, didRegisterForRemoteNotificationsWithDeviceToken deviceToken: Data) {
${post('capacitorDidRegisterForRemoteNotifications', 'deviceToken')}
    }`,
    capacitorDidFailToRegisterForRemoteNotifications: `
    func application(_ application: UIApplication, didFailToRegisterForRemoteNotificationsWithError error: Error) {
${post('capacitorDidFailToRegisterForRemoteNotifications', 'error')}
    }`,
  })
  copyFileSync(`${here}/PrivacyInfo.xcprivacy`, `${xcode}/App/PrivacyInfo.xcprivacy`)
  const project = `${xcode}/App.xcodeproj/project.pbxproj`
  let text = readFileSync(project, 'utf8').replaceAll(
    'IPHONEOS_DEPLOYMENT_TARGET = 15.0',
    'IPHONEOS_DEPLOYMENT_TARGET = 15.5',
  )
  // It belongs wherever the project names another file that comes along.
  if (!text.includes('PrivacyInfo'))
    text = text.replace(
      /^.*[ /]config\.xml .*\n/gm,
      line => line + line.replaceAll('config.xml', 'PrivacyInfo.xcprivacy').replaceAll('2FAD976', '2FAD977'),
    )
  writeFileSync(project, text)
}

if (existsSync(app)) completeAndroid()
if (existsSync(xcode)) completeIos()
