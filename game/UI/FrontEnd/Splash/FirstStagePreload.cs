using Vantor.Rendering;
using Vantor.UI.Framework;

namespace Vantor.UI.FrontEnd;

/// <summary>
/// While the title waits for a tap, the stage and the screen behind it are read on another thread, and their pictures go to the
/// graphics card. Otherwise all of that would keep the first scene dark.
/// </summary>
sealed class FirstStagePreload(Type screen)
{
    readonly Task<PictureUploads> reading = Task.Run(() => Read(screen));

    public void Step()
    {
        if (reading.IsCompletedSuccessfully) reading.Result.Step();
    }

    static PictureUploads Read(Type screen) =>
        new(new[] { MenuAreaManager.PathFor(screen), ScreenPrefabs.PathFor(screen) }.Select(Assets.Load<Template>).OfType<Template>()
            .SelectMany(template => template.Root.Tree()));
}
