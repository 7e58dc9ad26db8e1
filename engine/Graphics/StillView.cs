namespace Vantor.Engine;

/// <summary>
/// Smooth edges without samples: while nothing solid moves, each frame looks from another place within the pixel, and the last four are
/// shown as one. What is painted anew, or can be seen through, glides over within three frames.
/// </summary>
internal static class StillView
{
    const int Pictures = 4;
    const float KeptSeconds = 5f;

    // In pixels from the middle; each of four rows and columns is met once.
    static readonly Vector2[] places = [new(-0.125f, -0.375f), new(0.375f, -0.125f), new(-0.375f, 0.125f), new(0.125f, 0.375f)];

    // The newest last.
    static readonly List<(RenderTexture Picture, Vector2 Place)> taken = new(Pictures + 1);
    static readonly List<RenderTexture> spare = new(Pictures + 1);
    static (Matrix4x4 View, Int2 Size, int Things) seen;
    static bool isStill;
    static int next;
    static float usedAt;

    /// <summary>Finds out whether anything has moved since the last frame. Answers from where in its pixels this one is to look.</summary>
    public static Vector2 Look(DrawList list, Int2 size)
    {
        // A camera that moves is found out by this alone.
        Matrix4x4 view = list.Camera.WorldToClip;
        var now = (view, size, view == seen.View ? list.HashOfSolids() : 0);
        (isStill, seen) = (now == seen, now);
        return isStill ? places[next] : default;
    }

    /// <summary>Takes the picture that was just drawn, after <see cref="Look"/> or without it, and chooses what the next goes into.</summary>
    public static void Take(RenderTexture picture, ref RenderTexture? scene)
    {
        if (isStill)
        {
            isStill = false;
            taken.Add((picture, places[next]));
            next = (next + 1) % Pictures;
            usedAt = Time.UnscaledNow;
            if (taken.Count > Pictures) GiveBack(0, picture);
            if (scene == null || !Holds(scene)) return;
            scene = spare.Count > 0 ? spare[^1] : null;
            if (scene != null) spare.RemoveAt(spare.Count - 1);
            return;
        }
        while (taken.Count > 0) GiveBack(taken.Count - 1, scene);
        if (spare.Count == 0 || Time.UnscaledNow - usedAt < KeptSeconds) return;
        foreach (RenderTexture unused in spare) unused.DestroyNow();
        spare.Clear();
    }

    /// <summary>Whether this picture is shown as one with those before it.</summary>
    public static bool IsPartOf(Texture picture) => taken.Count > 1 && taken[^1].Picture == picture;

    /// <summary>One of the four that are shown, and from where in its pixels it looks. Until there are four, some count twice.</summary>
    public static (RenderTexture Picture, Vector2 Place) At(int index) => taken[Math.Max(0, taken.Count - 1 - index)];

    /// <summary>This one is about to be destroyed.</summary>
    public static void Lose(RenderTexture picture)
    {
        for (int i = taken.Count - 1; i >= 0; i--)
        {
            if (taken[i].Picture == picture) taken.RemoveAt(i);
        }
    }

    static bool Holds(RenderTexture picture)
    {
        foreach (var (held, _) in taken)
        {
            if (held == picture) return true;
        }
        return false;
    }

    static void GiveBack(int index, RenderTexture? inUse)
    {
        if (taken[index].Picture != inUse) spare.Add(taken[index].Picture);
        taken.RemoveAt(index);
    }
}
