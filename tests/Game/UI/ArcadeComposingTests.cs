/*
 * Checks how arcade lettering is painted: glyphs are rasterized, BuildField turns them into a
 * distance field, and Compose makes a picture with its mips. Style gives a plain upright 72-pixel
 * text for the tests to alter, and Paint runs the whole way from style to picture. The last two
 * tests go through ArcadeTextCache, which hands out composing tasks and textures by a key made
 * from the style.
 */
using Vantor.Rendering;
using static Vantor.Rendering.ArcadeTextRenderer;

namespace Vantor.Tests.UI;

public sealed class ArcadeComposingTests : SceneTest
{
    static ArcadeTextStyle Style(string text) => new() { Text = text, FontPixelSize = 72f, SlantDegrees = 0f };

    static Result Paint(ArcadeTextStyle style) => Compose(style, RasterizeGlyphs(style), new ArcadeTextPalette().Capture());

    [Fact]
    public void TheDistanceTransformIsExact()
    {
        const int Width = 23, Height = 17;
        Vector2[] ink = [new(3, 4), new(20, 1), new(11, 15)];
        var places = Enumerable.Range(0, Width * Height).Select(i => new Vector2(i % Width, i / Width)).ToList();
        // Ink starts at 0 and the rest at a huge value, and the transform works in place. Cell (0,
        // 0) must end at 25, from (3, 4), since the other dots give 401 and 346. Whole numbers
        // this small are exact in a float, so no tolerance is needed.
        float[] grid = [.. places.Select(place => ink.Contains(place) ? 0f : 1e12f)];
        SquaredDistanceTransform(grid, Width, Height);
        Assert.Equal(places.Select(place => ink.Min(dot => Vector2.DistanceSquared(dot, place))), grid);
    }

    [Fact]
    public void TheFieldLeansAboutTheBaselineAndSkipsWhatTheFaceLacks()
    {
        var style = Style("I\u2603");
        style.SlantDegrees = -12f;
        var field = BuildField(style, RasterizeGlyphs(style));
        // Rasterizing the same style again must not repeat the warning, which Assert.Single checks
        // below.
        RasterizeGlyphs(style);
        float halfStem = 0.086f * field.FontSize, up = 0.5f * field.FontSize;
        // In the middle of the stem the distance to the edge is half the stem's width. Half a font
        // size above the baseline the lean has moved that middle sideways by Skew times the
        // height.
        Assert.Equal(halfStem, field.Sample(field.Width / 2f - field.Skew * up, field.Baseline - up), 1.5f);
        Assert.Equal("[ArcadeText] Font has no glyph for '\u2603', skipping it.", Assert.Single(Warnings));
    }

    [Fact]
    public void FromALettersMiddleOutwardsComeFillDarkLightDarkAndGlow()
    {
        var style = Style("I");
        style.DropShadow = style.Shine = style.GradientFill = style.FineEdge = false;
        var picture = Paint(style);
        // The index counts pixels rightwards from the centre: 0 is fill, 8 and 12 are dark, 9 or
        // 10 holds the light line, and 18 lies in the glow.
        var row = picture.Mips[0].AsSpan(picture.Height / 2 * picture.Width + picture.Width / 2).ToArray();
        Assert.Equal([Color32.White, new(7, 7, 7), new(7, 7, 7)], [row[0], row[8], row[12]]);
        Assert.True(row[9..11].Any(pixel => pixel.G > 120), "The light outline is one pixel wide.");
        Assert.Equal(new Color32(138, 247, 239), row[18].WithAlpha(255));
    }

    [Fact]
    public void ChromeMirrorsItsHorizonAndGoldIsLeftToTheShader()
    {
        ArcadeTextStyle chrome = Style("O"), gold = Style("O");
        (chrome.Effect, gold.Effect) = (ArcadeTextEffect.ChromeBevel, ArcadeTextEffect.ChromeGold);
        var pixels = Paint(chrome).Mips[0];
        Assert.Equal(pixels, Paint(gold).Mips[0]);
        // Dividing red by 32 gives the buckets 0 to 7, so the opaque pixels must span the full
        // range from dark to bright.
        Assert.True(pixels.Where(pixel => pixel.A == 255).Select(pixel => pixel.R / 32).Distinct().Count() == 8);
    }

    [Fact]
    public void AnEmptyTextIsASmallClearPicture()
    {
        var style = new ArcadeTextStyle { Text = null };
        var field = BuildField(style, RasterizeGlyphs(style));
        Assert.Equal((0f, 889, 1000), (field.TextWidth, field.Width, field.Height));
        Assert.Equal([25, 4, 1], Paint(Style("")).Mips.Select(level => level.Count(pixel => pixel == Color32.Clear)));
    }

    [Fact]
    public async Task TheCacheComposesOnceAndKeepsTheTextureTheRightWayUp()
    {
        var style = Style("T");
        var key = new ArcadeTextCache.Key(style);
        var composing = ArcadeTextCache.GetOrStartCompose(key, style);
        // The clone's key is another object with equal contents, so finding the same task proves
        // that keys compare by value.
        Assert.Same(composing, ArcadeTextCache.GetOrStartCompose(new ArcadeTextCache.Key(style.Clone()), style));
        var result = await composing;

        var texture = ArcadeTextCache.GetOrCreateTexture(key, result);
        Assert.True(ArcadeTextCache.TryGetTexture(key, out var kept) && kept == texture);
        // The texture stores its rows in the opposite vertical order to the composed picture,
        // hence the reversal by rows.
        Assert.Equal(result.Mips[0].Chunk(result.Width).Reverse().SelectMany(row => row), texture.Pixels<Color32>().ToArray());
        style.Glow = false;
        Assert.False(ArcadeTextCache.TryGetTexture(new ArcadeTextCache.Key(style), out _));
    }

    [Fact]
    public async Task AnOversizedTextFailsAndMayBeTriedAgain()
    {
        var style = Style(new string('W', 2000));
        var key = new ArcadeTextCache.Key(style);
        var first = ArcadeTextCache.GetOrStartCompose(key, style);
        Assert.Contains("x360); shorten the text", (await Assert.ThrowsAsync<InvalidOperationException>(() => first)).Message);
        // The first task has already failed here, and a failed one must not be handed out again.
        var second = ArcadeTextCache.GetOrStartCompose(key, style);
        Assert.NotSame(first, second);
        await Assert.ThrowsAsync<InvalidOperationException>(() => second);
    }
}
