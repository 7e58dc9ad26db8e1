using Vantor.Track;

namespace Vantor.Race;

/// <summary>Reads what a drive needs on other threads, so that the main one can open the window meanwhile.</summary>
public static class DrivePreload
{
    /// <summary>Folders of large pictures that every drive shows.</summary>
    static readonly string[] PictureFolders = ["Foliage/Atlases", "Environment/Skies", "Tires", "Fonts", "UI"];

    /// <summary>Ends with the drive that the command line asks for, or with the fault in it.</summary>
    public static Task<DriveSetup> Begin(Arguments arguments) => Task.Run(() =>
    {
        var pictures = Task.Run(() => Assets.Preload([.. PictureFolders.SelectMany(folder => Assets.PathsIn(folder, AssetFile.Ending))]));
        var setup = DriveSetup.From(arguments.Get<string>("drive", null), arguments);
        pictures.Wait();
        Parallel.Invoke(
            () => Assets.Preload(LevelTrack.GameResource(setup.Track.LevelKey), setup.Car.templatePath),
            () => Assets.Load<Template>("Scenes/" + FreeDrive.SceneName));
        return setup;
    });
}
