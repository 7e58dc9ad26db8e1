namespace Vantor.Bakery.Sprites;

/// <summary>A built sprite as other recipes read it.</summary>
sealed class SpriteTexels(Sprite sprite)
{
    readonly Color32[] atlas = sprite.Texture.Pixels<Color32>().ToArray();

    public Sprite Sprite => sprite;

    /// <summary>The sprite that a line "sprite PATH" names; null, with a fault, for any other line.</summary>
    public static SpriteTexels Read(ContentJob job, Statement line)
    {
        if (line.Keyword == "sprite" && line.From(1) is var path && Assets.Load<Sprite>(path) is { } found)
        {
            job.DependOn(path[..path.LastIndexOf('/')] + ".sprites");
            return new SpriteTexels(found);
        }

        line.Fault("expected \"sprite PATH\" with the path of a built sprite");
        return null;
    }

    /// <summary>At a share of its width and height; clear outside it.</summary>
    public Color At(Vector2 share)
    {
        if (share.X is < 0f or >= 1f || share.Y is < 0f or >= 1f) return Color.Clear;
        var uv = sprite.Uv.PointAt(share);
        return atlas[(int)(uv.Y * sprite.Texture.Height) * sprite.Texture.Width + (int)(uv.X * sprite.Texture.Width)];
    }
}
