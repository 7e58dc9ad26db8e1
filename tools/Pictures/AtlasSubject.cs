using Vantor.Bakery.Painting;

namespace Vantor.Tools;

/// <summary>A painted atlas, lit from the upper right in three tones, for judging its motifs.</summary>
public sealed class AtlasSubject : IPictureSubject
{
    static readonly Color Paper = Color.FromRgb(0xA9D6F2), Leaves = Color.FromRgb(0x4F9A56), Marked = Color.FromRgb(0xA08C78);

    public string Name => "atlas";
    public string Example => "Foliage/Atlases/Trees";

    public Texture Draw(string what, Arguments arguments)
    {
        if (!Assets.Exists(PaintedAtlas.PathBeside(what))) throw new UsageException($"Expected atlas:{Example}");
        var atlas = Assets.Load<Texture>(what);
        var picture = new Texture(atlas.Width, atlas.Height);
        atlas.Pixels<Color32>().ToArray().Select(texel => Lit(texel)).ToArray().CopyTo(picture.Edit<Color32>());
        return picture;
    }

    static Color32 Lit(Color texel)
    {
        float light = texel.R - 0.5f + 2f * texel.G - 1f;
        float tone = light < -0.28f ? 0.5f : light < 0.3f ? 0.78f : 1.1f;
        return Color.Lerp(Paper, Color.Lerp(Leaves, Marked, texel.B) * tone, texel.A).WithAlpha(1f);
    }
}
