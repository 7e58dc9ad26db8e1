using System.Threading.Tasks;
using Vantor.UI.Framework;

namespace Vantor.UI.FrontEnd;

/// <summary>
/// While the title waits for a tap, the stage and the screen behind it are read on another thread, and their pictures go to the
/// graphics card. Otherwise all of that would keep the first scene dark.
/// </summary>
sealed class FirstStagePreload(Type screen)
{
    readonly Task<Template[]> reading = Task.Run(() => Read(screen));
    PictureUploads pictures;

    public void Step()
    {
        if (!reading.IsCompletedSuccessfully) return;
        pictures ??= new PictureUploads(reading.Result.SelectMany(template => template.Root.Tree()));
        pictures.Step();
    }

    static Template[] Read(Type screen) =>
        [.. new[] { MenuAreaManager.PathFor(screen), ScreenPrefabs.PathFor(screen) }.Select(Assets.Load<Template>).OfType<Template>()];
}
