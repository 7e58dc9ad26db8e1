namespace Vantor.Engine.UI;

/// <summary>A rectangle of a texture that an image or a text shows.</summary>
public sealed class Sprite(Texture texture, Rect texels, Vector4 border = default) : Asset
{
    [Stored] readonly Texture texture = texture;
    [Stored] readonly Rect texels = texels;
    [Stored] readonly Vector4 border = border;

    /// <summary>The whole of a texture.</summary>
    public Sprite(Texture texture) : this(texture, new Rect(0f, 0f, texture.Width, texture.Height))
    {
    }

    /// <summary>Blank when its atlas could not be loaded.</summary>
    public Texture Texture => texture ?? Texture.White;
    public Vector2 Size => texels.Size;
    public float Aspect => texels.Width / texels.Height;

    /// <summary>The texels at the left, bottom, right and top that a sliced image does not stretch.</summary>
    public Vector4 Border => border;

    public Rect Uv => texels.Transformed(Matrix3x2.CreateScale(1f / Texture.Width, 1f / Texture.Height));
}

/// <summary>Sprites that a text can show by name.</summary>
public sealed class SpriteSheet : Asset
{
    public List<Sprite> sprites = [];

    public Sprite? Find(ReadOnlySpan<char> name)
    {
        foreach (var sprite in sprites)
        {
            if (name.SequenceEqual(sprite.Name)) return sprite;
        }
        return null;
    }
}
