using System.Threading.Tasks;
using Vantor.Engine.UI;
using Vantor.UI.Framework;

namespace Vantor.UI.FrontEnd;

/// <summary>
/// While the title waits for a tap, the stage and the screen behind it are read on another thread, and their pictures go to the
/// graphics card, one a frame. Otherwise all of that would keep the first scene dark.
/// </summary>
sealed class FirstStagePreload(Type screen)
{
    readonly Task<Template[]> reading = Task.Run(() => Read(screen));
    Queue<Texture> pictures;

    public void Step()
    {
        if (!reading.IsCompletedSuccessfully) return;
        pictures ??= new Queue<Texture>(reading.Result.SelectMany(template => template.Root.Tree()).SelectMany(PicturesOf).Distinct());
        if (pictures.TryDequeue(out Texture next)) Graphics.Upload(next);
    }

    static Template[] Read(Type screen) =>
        [.. new[] { MenuAreaManager.PathFor(screen), ScreenPrefabs.PathFor(screen) }.Select(Assets.Load<Template>).OfType<Template>()];

    static IEnumerable<Texture> PicturesOf(Node node)
    {
        IEnumerable<Texture> onMeshes =
            from material in node.Get<Renderer>()?.Materials ?? []
            where material != null
            from property in material.Properties.Ids
            select material.Properties.GetTexture(property);
        return onMeshes.Append(node.Get<Image>()?.Texture).Where(picture => picture.IsAlive() && picture is not RenderTexture);
    }
}
