using Vantor.Track;

namespace Vantor.Race;

/// <summary>Reads what a drive needs on other threads, from its creation on, so that the main one can open the window meanwhile.</summary>
public sealed class DrivePreload
{
    /// <summary>Folders of large pictures that every drive shows.</summary>
    static readonly string[] PictureFolders = ["Foliage/Atlases", "Environment/Skies", "Tires"];

    readonly Task<Asset[]> pictures;
    readonly Task drive;

    public DrivePreload(Arguments arguments)
    {
        pictures = Task.Run(static () =>
            Assets.Preload([.. PictureFolders.SelectMany(folder => Assets.PathsIn(folder, AssetFile.Ending))]));
        drive = Task.Run(() => Read(DriveSetup.From(arguments.Get<string?>("drive", null), arguments)));
    }

    /// <summary>Hands the pictures to the open window while the rest is read.</summary>
    /// <exception cref="UsageException">There is no such drive.</exception>
    public void Finish()
    {
        foreach (Texture picture in pictures.Result.OfType<Texture>()) Graphics.Upload(picture);
        drive.GetAwaiter().GetResult();
    }

    void Read(DriveSetup setup)
    {
        // The road and the car refer to the pictures, and would read them a second time.
        pictures.Wait();
        Assets.Preload(LevelTrack.GameResource(setup.Track.LevelKey), setup.Car.templatePath);
    }
}
