using Vantor.App;
using Vantor.Race;

try
{
    var arguments = new Arguments(args);
    using var dataFolder = DataFolder.Claim(arguments.Get<string>("data", null));
    Application.IsDevelopmentBuild = arguments.Has("development");
    var preload = new DrivePreload(arguments);
    Window.Open("Vantor", arguments.Get("size", Window.FitTheDesktop));
    DriveSetup setup = preload.Finish();
    FreeDrive drive = null;
    GameStartup.Stages.Run(() => drive = FreeDrive.Open(setup));
    if (drive == null) return 1;
    if (arguments.Has("one-frame")) Window.Presented += Application.Quit;
    Window.Run();
    return 0;
}
catch (Exception exception) when (exception is UsageException or PlatformNotSupportedException)
{
    Console.Error.WriteLine(exception.Message);
    return 2;
}
