using Vantor.Track;

namespace Vantor.Race;

/// <summary>Reads what a drive needs on other threads, from its creation on, so that the main one can open the window meanwhile.</summary>
public sealed class DrivePreload
{
    /// <summary>Folders of large pictures that every drive shows.</summary>
    static readonly string[] PictureFolders = ["Foliage/Atlases", "Environment/Skies", "Tires"];

    readonly Task<Asset[]> pictures;
    readonly Task<DriveSetup> drive;

    public DrivePreload(Arguments arguments)
    {
        pictures = Task.Run(static () =>
            Assets.Preload([.. PictureFolders.SelectMany(folder => Assets.PathsIn(folder, AssetFile.Ending))]));
        drive = Task.Run(() => Read(DriveSetup.From(arguments.Get<string>("drive", null), arguments)));
    }

    /// <summary>Hands the pictures to the open window while the rest is read, and returns the drive that was asked for.</summary>
    /// <exception cref="UsageException">There is no such drive.</exception>
    public DriveSetup Finish()
    {
        foreach (Texture picture in pictures.Result.OfType<Texture>()) Graphics.Upload(picture);
        return drive.GetAwaiter().GetResult();
    }

    DriveSetup Read(DriveSetup setup)
    {
        Assets.Load<Template>("Scenes/" + FreeDrive.SceneName);
        // The road and the car refer to the pictures, and would read them a second time.
        pictures.Wait();
        Assets.Preload(LevelTrack.GameResource(setup.Track.LevelKey), setup.Car.templatePath);
        return setup;
    }
}
