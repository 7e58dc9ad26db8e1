namespace Vantor.Rendering;

/// <summary>Hands the pictures of nodes to the graphics card, one a frame, so that none halts the frame in which it is first seen.</summary>
public sealed class PictureUploads(IEnumerable<Node> nodes)
{
    readonly Queue<Texture> waiting = new(nodes.SelectMany(PicturesOf).Distinct());
    Task? reading;

    /// <summary>A slow disk is waited for by another thread.</summary>
    public void Step()
    {
        if (reading is { IsCompleted: false } || !waiting.TryPeek(out Texture? next)) return;
        if (reading == null)
        {
            reading = Task.Run(next.ReadAhead);
            return;
        }
        reading = null;
        UploadNext();
    }

    /// <summary>All at once, under a cover. Where nothing is drawn there is nothing to do.</summary>
    public void Finish()
    {
        while (Graphics.DeviceName != "" && waiting.Count > 0) UploadNext();
    }

    void UploadNext()
    {
        if (waiting.Dequeue() is { } next && next.IsAlive()) Graphics.Upload(next);
    }

    /// <summary>For a screen to come: another thread reads the picture, and the frames after that upload it in parts.</summary>
    public static void Prepare(Texture? picture)
    {
        if (!picture.IsAlive() || Graphics.DeviceName == "") return;
        picture.UnseenLevels = Graphics.SparedLevels;
        if (Graphics.Holds(picture)) return;
        Task.Run(() =>
        {
            picture.ReadAhead();
            MainThread.Post(UploadOn);
        });

        void UploadOn()
        {
            if (picture.IsAlive() && !Graphics.UploadPart(picture)) MainThread.Post(UploadOn);
        }
    }

    /// <summary>The same for one that may not be loaded yet. None is named by null or "".</summary>
    public static void Prepare(string? path)
    {
        if (!string.IsNullOrEmpty(path)) Assets.LoadAside<Sprite>(path, static art => Prepare(art?.Texture));
    }

    /// <summary>On another thread: has the pictures of a tree fetched from the disk, for whoever draws it soon.</summary>
    public static void ReadAhead(Node tree)
    {
        foreach (Texture picture in tree.Tree().SelectMany(PicturesOf)) picture.ReadAhead();
    }

    static IEnumerable<Texture> PicturesOf(Node node)
    {
        IEnumerable<Texture?> onMeshes =
            from material in node.Get<Renderer>()?.Materials ?? []
            where material != null
            from property in material.Properties.Ids
            select material.Properties.GetTexture(property);
        Texture? onCanvas = node.Get<Image>()?.Texture;
        onCanvas?.UnseenLevels = Graphics.SparedLevels;
        return onMeshes.Append(onCanvas).OfType<Texture>().Where(picture => picture.IsAlive() && picture is not RenderTexture);
    }
}
