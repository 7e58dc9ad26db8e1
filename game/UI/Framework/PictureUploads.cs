using Vantor.Engine.UI;

namespace Vantor.UI.Framework;

/// <summary>Hands the pictures of nodes to the graphics card, one a frame, so that none halts the frame in which it is first seen.</summary>
public sealed class PictureUploads(IEnumerable<Node> nodes)
{
    readonly Queue<Texture> waiting = new(nodes.SelectMany(PicturesOf).Distinct());

    public void Step()
    {
        if (waiting.TryDequeue(out Texture next) && next.IsAlive()) Graphics.Upload(next);
    }

    /// <summary>All at once, under a cover. Where nothing is drawn there is nothing to do.</summary>
    public void Finish()
    {
        while (Graphics.DeviceName != "" && waiting.Count > 0) Step();
    }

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
