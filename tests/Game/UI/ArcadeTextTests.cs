/*
 * Checks the ArcadeText widget on a canvas: the mesh its label builds, the pixels that reach the
 * screen, and the materials and palette that titles share. Title shows the kit's template with the
 * given attributes, and LabelOf finds the Text child that draws the letters. Changes to a title's
 * effect or enabled state are followed by a GameLoop.Advance before their result is read.
 */
using Vantor.Rendering;
using Vantor.UI.Widgets;

namespace Vantor.Tests.UI;

public sealed class ArcadeTextTests : CanvasTest
{
    ArcadeText Title(string attributes) => Show($"""<Use src="UI/Kit/Title" {attributes}/>""").Get<ArcadeText>();

    static Text LabelOf(ArcadeText title) => title.Node.FindInChildren<Text>();

    [Fact]
    public void TheQuadsTileTheLineAndEachKnowsItsNeighbour()
    {
        var mesh = LabelOf(Title("""text="AB" """)).Mesh;
        // Four vertices make a quad, so 3 belongs to the A and 4 begins the B.
        UiVertex lowerRight = mesh[3], lowerLeftOfNext = mesh[4];
        AssertNear(lowerRight.Position.XY, lowerLeftOfNext.Position.XY);
        // Uv2.ZW is the step from a point in this letter's texture coordinates to the same point
        // in its neighbour's.
        AssertNear(lowerRight.Uv0.AsVector2() + new Vector2(lowerRight.Uv2.Z, lowerRight.Uv2.W), lowerLeftOfNext.Uv0.AsVector2(), 1e-5f);
        // The neighbour's Uv3 travels in Uv1 with 1 added to X. The B has no letter after it, so
        // its Uv1 stays zero.
        Assert.Equal(lowerLeftOfNext.Uv3 + Vector4.UnitX, lowerRight.Uv1);
        Assert.Equal(Vector4.Zero, lowerLeftOfNext.Uv1);
        Assert.Equal(Text.Lean, (mesh[1].Position.X - mesh[0].Position.X) / (mesh[1].Position.Y - mesh[0].Position.Y), 0.001f);
    }

    [Theory]
    [InlineData("I", "LayeredArcade")]
    [InlineData("A VERY LONG TITLE", "LayeredArcade")]
    [InlineData("GOLD", "ChromeGold")]
    public void TheLettersFillTheirRectAndNoLightLeavesIt(string words, string effect)
    {
        Screen.Size = new Int2(540, 1080);
        var rect = Title($"""text="{words}" effect="{effect}" size="800 300" """).Node.Rect().ScreenRect;
        var picture = Pictures.Capture();
        // Collects the pixels brighter than near-black into one bounding rectangle. Aggregate has
        // no seed and throws on an empty sequence, so a blank picture fails too.
        var lit = picture.Pixels<Color32>().ToArray()
            .Select((pixel, i) => (pixel, Place: new Rect(i % picture.Width, i / picture.Width, 1, 1)))
            .Where(entry => entry.pixel.G > 12).Select(entry => entry.Place).Aggregate((all, place) => all.Union(place));
        // A union that leaves the rectangle unchanged means the light lies inside it, give or take
        // 8 pixels.
        AssertNear(rect.Grown(8), rect.Grown(8).Union(lit));
        // The larger ratio counts because a long title is bound by its width and a single letter
        // by its height.
        Assert.InRange(Math.Max(lit.Width / rect.Width, lit.Height / rect.Height), 0.65f, 1.1f);
    }

    [Fact]
    public void TitlesShareAMaterialUntilTheLastLetsGo()
    {
        ArcadeText first = Title(""), second = first.Node.Clone(Canvas.Node).Get<ArcadeText>();
        var shared = LabelOf(first).Material;
        Assert.True(ArcadeTextSdfRenderer.IsArcade(shared));
        Assert.Equal((shared, 1), (LabelOf(second).Material, second.Node.ChildCount));

        first.Effect = ArcadeTextEffect.ChromeGold;
        GameLoop.Advance();
        // The second title still uses the material after the first has moved to the gold one.
        Assert.True(shared.IsAlive());
        Assert.Equal(1f, LabelOf(first).Material.Properties.GetFloat("_ArcadeGold"));

        second.Enabled = false;
        GameLoop.Advance();
        Assert.False(shared.IsAlive() || LabelOf(second).Enabled || ArcadeTextSdfRenderer.IsArcade(LabelOf(second).Material));
    }

    [Fact]
    public void ATitleMadeInCodeNeedsItsRawImage()
    {
        var title = new Node("Title", Canvas.Node).Add<ArcadeText>();
        Assert.Equal(0, title.Node.ChildCount);
        title.Node.Add<RawImage>();
        title.Configure(null, 1000);
        // The size of 1000 comes back as 400, null text becomes empty, and the RawImage is
        // switched off in favour of the label.
        Assert.Equal(("", 400f, false), (LabelOf(title).Value, title.FontPixelSize, title.Node.Get<RawImage>().Enabled));
    }

    [Fact]
    public void AChangedPaletteRebuildsTitlesAndTheLookupTexture()
    {
        var label = LabelOf(Title(""));
        int version = label.Mesh.Version;
        new ArcadeTextPalette { glowBlur = 0f, glowStrength = 2f }.PushToGpu();
        // The slice starts at row 3 and runs to the end of the texture. Without blur the glow
        // stays at full alpha up to the last texel but one, then drops straight to 0.
        var glowRow = Shader.Globals.GetTexture("_ArcadePaletteLUT").Pixels<Color32>()[(3 * ArcadeTextPalette.LutSize)..];
        Assert.Equal((255, 0), (glowRow[^2].A, glowRow[^1].A));
        Assert.NotEqual(version, label.Mesh.Version);
    }

    [Fact]
    public void TheDefaultPaletteReaches() =>
        Assert.Equal((51f, 26.25f), ArcadeTextSdfRenderer.RequiredReach(new ArcadeTextPalette(), ArcadeTextEffect.LayeredArcade));
}
