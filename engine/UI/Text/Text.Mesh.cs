namespace Vantor.Engine.UI;

public partial class Text
{
    /// <summary>How far italics move to the right for each unit of height: 12 degrees.</summary>
    public const float Lean = 0.2126f;

    const float FakeBoldWeight = 0.02f;    // ems on each side
    const float StrikeHeight = 0.3f, UnderlineHeight = -0.16f, StrikeThickness = 0.07f;

    [Authored] float outlineWidth;
    [Authored] Color outlineColor = Color.Black;
    [Authored] int visibleCharacters = int.MaxValue;

    /// <summary>Raised when the glyph quads stand in the mesh, for effects that rewrite them.</summary>
    public event Action<UiMesh>? MeshBuilt;

    /// <summary>An edge around the letters, in canvas units; at most as wide as the font's field reaches.</summary>
    public float OutlineWidth { get => outlineWidth; set => Change(ref outlineWidth, value); }

    public Color OutlineColor { get => outlineColor; set => Change(ref outlineColor, value); }

    /// <summary>Only so many characters are drawn, while all keep their places: a text that types itself.</summary>
    public int VisibleCharacters
    {
        get => visibleCharacters;
        set => layoutDirty |= Change(ref visibleCharacters, value) && Shaper != null;
    }

    /// <summary>The font's own unless another has been set.</summary>
    public override Material? Material { get => base.Material.OrNull() ?? Font?.Material; set => base.Material = OwnOrNull(value); }

    public override Texture? Texture => Font?.Pages[0];

    protected override void BuildMesh(UiMesh mesh)
    {
        var all = Layout.Characters;
        foreach (ref var character in all)
            character.Vertex = -1;
        var shown = Shaper != null ? all : all[..Math.Clamp(visibleCharacters, 0, all.Length)];

        AddMarks(mesh, shown);
        if (outlineWidth > 0f) AddGlyphs(mesh, shown, outlineWidth);
        AddGlyphs(mesh, shown, 0f);
        AddPicturesAndStrikes(mesh, shown);
        MeshBuilt?.Invoke(mesh);
    }

    Material? OwnOrNull(Material? material) => material == Font?.Material ? null : material;

    Color ColorOf(in TextCharacter character) => character.Color?.Faded(Color.A) ?? Color;

    void AddMarks(UiMesh mesh, Span<TextCharacter> characters)
    {
        for (int i = 0; i < characters.Length; i++)
        {
            if (characters[i] is not { Line: >= 0, Mark: { } mark }) continue;
            mesh.Use(null, null);
            mesh.AddRect(BoxToNext(characters, i), mark.Faded(Color.A));
        }
    }

    // Bands behind or through several characters must neither gape nor overlap where spacing and kerning move them.
    Rect BoxToNext(Span<TextCharacter> characters, int index)
    {
        var box = Layout.BoxOf(index);
        bool continues = index + 1 < characters.Length && characters[index + 1].Line == characters[index].Line;
        return continues ? box with { Width = characters[index + 1].Origin.X - box.X } : box;
    }

    void AddGlyphs(UiMesh mesh, Span<TextCharacter> characters, float outline)
    {
        var (ownFont, ownMaterial) = (Font, Material);
        foreach (ref var character in characters)
        {
            if (character is not { Line: >= 0, Glyph: { Width: > 0 } glyph }) continue;
            mesh.Use(glyph.Font == ownFont ? ownMaterial : glyph.Font.Material, glyph.Atlas);
            character.Vertex = mesh.VertexCount;
            AddGlyph(mesh, character, glyph, outline, outline > 0f ? outlineColor.Faded(Color.A) : ColorOf(character));
        }
    }

    /// <summary>Appends the quad of one glyph; the mesh must be using its atlas.</summary>
    public static void AddGlyph(UiMesh mesh, in TextCharacter character, Glyph glyph, float outline, Color32 color)
    {
        var font = glyph.Font;
        float scale = character.Size / font.PointSize;
        float thickening = outline / scale + (character.Has(CharacterStyle.Bold) ? FakeBoldWeight * font.PointSize : 0f);
        thickening = Math.Min(thickening, font.Padding * 0.8f);

        // The quad reaches one pixel past the ink and no further, since every pixel of it is shaded.
        float reach = Math.Min(font.Padding - 0.5f, thickening + mesh.PixelSize / scale);
        Rect box = glyph.Box(reach), uv = glyph.Uv(reach);
        float lean = character.Has(CharacterStyle.Italic) ? Lean : 0f;
        var pen = character.Origin + new Vector2(character.InsetEm * character.Size - lean * font.CapLine * scale / 2f, 0f);

        int first = mesh.VertexCount;
        foreach (var corner in (ReadOnlySpan<Vector2>)[Vector2.Zero, Vector2.UnitY, Vector2.One, Vector2.UnitX])
        {
            var point = box.PointAt(corner) * scale;
            point.X += lean * point.Y;
            mesh.Add(pen + point, color, new Vector4(uv.PointAt(corner), thickening / font.GradientScale, 0f));
        }
        mesh.AddQuad(first, first + 1, first + 2, first + 3);
    }

    void AddPicturesAndStrikes(UiMesh mesh, Span<TextCharacter> characters)
    {
        for (int i = 0; i < characters.Length; i++)
        {
            ref var character = ref characters[i];
            if (character.Line < 0) continue;
            if (character.Sprite is { } sprite) AddPicture(mesh, character, sprite);
            if (!character.Has(CharacterStyle.Strike | CharacterStyle.Underline)) continue;
            float bottom = character.Origin.Y + character.Size * (character.Has(CharacterStyle.Strike) ? StrikeHeight : UnderlineHeight);
            mesh.Use(null, null);
            mesh.AddRect(BoxToNext(characters, i) with { Y = bottom, Height = character.Size * StrikeThickness }, ColorOf(character));
        }
    }

    void AddPicture(UiMesh mesh, in TextCharacter character, Sprite sprite)
    {
        var middle = character.Origin + new Vector2(character.Advance, character.Font!.Typeface.CapHeight * character.Size) / 2f;
        var size = new Vector2(sprite.Aspect, 1f) * TextLayout.PictureHeight * character.Size;
        var color = character.Has(CharacterStyle.Tinted) ? ColorOf(character) : Color.White.WithAlpha(ColorOf(character).A);
        mesh.Use(null, sprite.Texture);
        mesh.AddRect(Engine.Rect.FromCenter(middle, size), color, sprite.Uv);
    }
}
