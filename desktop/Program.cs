using System.Runtime.InteropServices;
using Vantor.App;
using Vantor.Engine.UI;
using Vantor.Online;
using Vantor.Race;
using Vantor.Rendering;
using Vantor.Save;
using Vantor.UI.Framework;

DirectoryInfo scratch = null;
try
{
    var arguments = new Arguments(args);
    if (WarmupHelpers.Serve(arguments)) return 0;
    if (arguments.Has("help"))
    {
        using var usage = new StreamReader(typeof(Program).Assembly.GetManifestResourceStream("usage.txt"));
        // There the program has no console to write to.
        if (OperatingSystem.IsWindows()) SystemNotice.Show(usage.ReadToEnd());
        else Console.Write(usage.ReadToEnd());
        return 0;
    }
    if (!Directory.Exists(Folders.Content) || !Directory.Exists(Folders.Built))
        throw new UsageException("Vantor's files are not here. Unpack its whole folder, and start the program in there.");
    // Otherwise the window would just be gone.
    AppDomain.CurrentDomain.UnhandledException += (_, _) =>
        SystemNotice.Show("Vantor has stopped because of a fault. Start it again: your career is kept up to the last change.");
    var launch = new Launch(arguments);
    if (launch.NeedsScratchFolder) scratch = Directory.CreateTempSubdirectory("vantor-scratch-");
    using var dataFolder = DataFolder.Claim(scratch?.FullName ?? arguments.Get<string>("data", null));
    Application.IsDevelopmentBuild = arguments.Has("development");
    if (scratch == null) SupabaseCredentialVault.KeyStore = new SystemKeyStore(Folders.Persistent);
    CountryRegions.Machine = (TimeZoneInfo.Local.Id, Window.PreferredRegion);
    OnlineStartup.Choose(arguments);
    CloudFolder.Choose(arguments);
    if (!(arguments.Has("drive") && !launch.NeedsScratchFolder ? OpenDrive(arguments) : OpenMenus(launch)))
        throw new UsageException(BootLoader.DamagedNotice);
    // Whoever ends the session, closes the terminal or presses Ctrl+C there closes the game as by its window's button.
    using var sessionEnd = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Close);
    using var terminalEnd = PosixSignalRegistration.Create(PosixSignal.SIGHUP, Close);
    using var interruption = PosixSignalRegistration.Create(PosixSignal.SIGINT, Close);
    if (arguments.Has("until-title")) Window.Presented += QuitAtTheTitle;

    // A screen reads its options when it opens.
    if (launch.Screen == null && arguments.Unknown.FirstOrDefault() is { } unknown) Log.Warning($"--{unknown} did nothing; see --help.");
    Window.Run();
    return 0;
}
catch (Exception exception) when (exception is UsageException or PlatformNotSupportedException)
{
    SystemNotice.Show(exception.Message);
    return 2;
}
finally
{
    scratch?.Delete(recursive: true);
}

// Minimised, the game runs no frame that a posted call could wait for.
static void Close(PosixSignalContext signal)
{
    signal.Cancel = true;
    Application.Quit();
}

static void QuitAtTheTitle()
{
    if (!BootHandoff.Active && MenuNavigator.Instance?.CurrentScreen == MenuNavigator.Splash) Application.Quit();
}

static void OpenWindow(Arguments arguments)
{
    Window.Open("Vantor", arguments.Get("size", Window.FitTheDesktop));
    // On Windows the program brings it along, drawn for each size, and a macOS bundle in the shape that all have there.
    bool bringsIcon = OperatingSystem.IsWindows() || AppContext.BaseDirectory.Contains(".app/Contents/");
    if (!bringsIcon && Assets.Load<Sprite>("App/Icon") is { } icon) Window.SetIcon(icon.Texture);
}

static bool OpenMenus(Launch launch)
{
    OpenWindow(launch.Arguments);
    GameStartup.Stages.Run(launch.Boot);
    return Scenes.ActiveName != "";
}

static bool OpenDrive(Arguments arguments)
{
    var preload = new DrivePreload(arguments);
    OpenWindow(arguments);
    preload.Finish();
    GameStartup.Stages.Run(new Launch(arguments.With("screen", "RacingHud")).Boot);
    return Scenes.ActiveName != "";
}
