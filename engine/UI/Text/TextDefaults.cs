namespace Vantor.Engine.UI;

/// <summary>The font of a label that names none, and the pictures that every label can show.</summary>
public sealed class TextDefaults : Asset
{
    public Font? font;
    public SpriteSheet? sprites;

    static TextDefaults? current;

    public static TextDefaults Current => current ??= Assets.Load<TextDefaults>("UI/TextDefaults") ?? new TextDefaults();
}
