/*
 * Checks widgets that draw their own shapes or pictures, such as connector lines, films,
 * holograms, glows and wipes. A test builds its widget from a few lines of markup or a kit
 * template, moves the game on by a set time, and then reads the mesh, the position or the captured
 * pixels. Two tests first write the content file that their widget loads.
 */
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.Tests.UI;

public sealed class DrawnWidgetTests : WidgetTest
{
    [Fact]
    public void ACarsPictureThatComesLateFadesInAlsoTheFirstTime()
    {
        Image photo = new Node("photo", Canvas.Node).Add<Image>();
        for (int time = 0; time < 2; time++)
        {
            CarPreviewCards.Clear(photo);
            GameLoop.AdvanceFor(0.1f);
            CarPreviewTexturePresenter.For(photo).Show(Texture.White, CarPreviewCards.FullRect);
            RawImage shown = photo.Node.FindInChildren<RawImage>();
            Assert.InRange(shown.Alpha, 0f, 0.1f);
            // The assignments run from left to right, so the node goes off and on again in the
            // middle of the fade, which must still reach full alpha.
            if (time == 1) (photo.Node.Active, photo.Node.Active) = (false, true);    // its page has gone meanwhile
            GameLoop.AdvanceFor(0.3f);
            Assert.Equal((true, 1f), (shown.Enabled, shown.Alpha));
        }
    }

    /// <summary>
    /// The chamfer runs at 45 degrees in the middle of the longer axis: for 200 by 40 it covers 40
    /// units and starts at (200 - 40) / 2 = 80, with a further point 24 from either end. The second
    /// row is the same with the axes swapped and y negative.
    /// </summary>
    [Theory]
    [InlineData("Chamfer", 200, 40, "0 0, 24 0, 80 0, 120 40, 176 40, 200 40")]
    [InlineData("Chamfer", 40, -200, "0 0, 0 -24, 0 -80, 40 -120, 40 -176, 40 -200")]
    [InlineData("Elbow", 100, 100, "0 0, 100 0, 100 100")]
    [InlineData("Step", 20, 100, "0 0, 0 50, 20 50, 20 100")]
    public void ALineTakesItsRoute(string route, float x, float y, string expected)
    {
        var points = Show($"""<ConnectorLine route="{route}"/>""").Get<ConnectorLine>().BuildRoute(Vector2.Zero, new Vector2(x, y));
        Assert.Equal(expected, string.Join(", ", points.Select(point => $"{MathF.Round(point.X)} {MathF.Round(point.Y)}")));
    }

    [Fact]
    public void ALineIsDashedUpToItsArrowAndFollowsItsTarget()
    {
        var line = Show("""<ConnectorLine route="Straight" pointSpace="Local" dashGap="6" arrowSize="20"/>""").Get<ConnectorLine>();
        line.SetPoints(Vector2.Zero, new Vector2(100, 0));
        var along = line.Mesh.Vertices.ToArray().Select(vertex => Maths.RoundToInt(vertex.Position.X)).Distinct();
        // Dashes of 12 and gaps of 6 repeat every 18. The fifth would run from 72 to 84 but is cut
        // at 83, where the arrow begins; its tip is at 100.
        Assert.Equal([0, 12, 18, 30, 36, 48, 54, 66, 72, 83, 100], along.Order());

        line.EndTarget = Show("""<Image at="200 0"/>""").Rect();
        // The target moves after it was assigned, so the line must read its place again and not
        // keep 200.
        line.EndTarget.Position = new Vector2(300, 0);
        GameLoop.Advance();
        Assert.Equal(300f, line.Mesh.Bounds.XMax, 0.01f);
    }

    /// <summary>
    /// The screen's middle is x 540. Clamp stops 8 units short of the right edge at 1080, and on
    /// the same side when the thing is behind the camera at z -5. Hold leaves the point at its own
    /// place, 540 + 100 = 640.
    /// </summary>
    [Theory]
    [InlineData("Free", 0, 5, 540)]
    [InlineData("Clamp", 50, 5, 1072)]
    [InlineData("Clamp", 50, -5, 1072)]
    [InlineData("Hold", 50, 5, 640)]
    public void APointFollowsTheWorldAsFarAsItIsToldTo(string mode, float x, float z, float expectedX)
    {
        new Node("Camera").Add(new Camera { isMain = true });
        var point = Show($"""<WorldAnchoredPoint at="100 0" size="9 9" whenOffscreen="{mode}"/>""").Get<WorldAnchoredPoint>();
        point.Target = new Node("Thing") { Position = new Vector3(x, 0, z) };
        GameLoop.Advance();

        Assert.Equal(expectedX, Middle(point.Node).X, 0.1f);
    }

    [Theory]
    [InlineData(DitheredTransitionDirection.Forward)]
    [InlineData(DitheredTransitionDirection.Reverse)]
    public void NothingOfAWipeIsLeftWhereItIsBare(DitheredTransitionDirection direction)
    {
        Screen.Size = new Int2(108, 216);
        DitheredMenuTransition wipe = Assets.Load<Template>("UI/Menu/Overlays/DitheredMenuTransition")!.Instantiate<DitheredMenuTransition>();
        Canvas.StartRoutine(wipe.Play(null, direction, DitheredTransitionTone.White));
        int bare = 0;
        while (wipe.Playing)
        {
            Texture picture = Pictures.Capture();
            for (int pixel = 0; pixel < picture.Width * picture.Height; pixel++)
            {
                // Pixels are stored row by row, so the remainder gives x and the quotient y.
                if (!wipe.IsBare(new Vector2(pixel % picture.Width, pixel / picture.Width))) continue;
                Assert.Equal(Color32.Black, picture.Pixels<Color32>()[pixel]);
                bare++;
            }
        }
        // Without this the test would also pass if IsBare never said yes and no pixel had been
        // compared.
        Assert.True(bare > 100_000, $"{bare} pixels");
    }

    [Fact]
    public void AFilmWaitsOnItsFirstFramePausesAndEndsOnItsLast()
    {
        var film = Kit<PackedAlphaVideo>("Film");
        Assert.False(film.Image.Enabled);
        film.Prepare();
        GameLoop.AdvanceFor(0.5f);
        Assert.Equal((0, true), (film.Frame, film.Image.Enabled));

        film.PlayFromStart(pauseAt: 30);
        GameLoop.AdvanceFor(1.5f);
        Assert.True(Pictures.Capture(1f).At(0.2f, 0.55f).B > 40);
        // The film has had 1.5 seconds and must still stand on the pause frame; after Resume it
        // runs on to 59, its last.
        Assert.Equal(30, film.Frame);

        film.Resume();
        GameLoop.AdvanceFor(1.2f);
        Assert.Equal((59, true), (film.Frame, film.Finished));
        film.Park();
        Assert.Equal((0, false), (film.Frame, film.Finished));
    }

    [Fact]
    public void AFilmThatCannotPlayFailsAndStaysHidden()
    {
        WriteContent("Tests/Blank.json", """{ "$type": "VideoClip" }""");
        var film = Show("""<Use src="UI/Kit/Film"><Set on="player" clip="Tests/Blank"/></Use>""").Get<PackedAlphaVideo>();
        film.PlayFromStart();
        GameLoop.AdvanceFor(0.1f);

        Assert.True(film.Failed && !film.Image.Enabled);
        Assert.StartsWith("[PackedAlphaVideo]", Assert.Single(TakeErrors()));
    }

    [Fact]
    public void EachPictureHasItsOwnHologramAndAnUnpreparedOneKeepsItsLook()
    {
        var image = Show("""
            <Image sprite="UI/Ranks/koi"><With is="Y2KHologramGraphic" preparedSource="Y2KHologram/Ranks" amount="0.5"/></Image>
            """).Get<Image>();
        var koi = image.Material;
        Assert.True(image.Mesh.Bounds.Width > 110);
        // Half of 255 is 127.5, rounded up to 128, so amount ends up in the alpha of the vertices.
        Assert.Equal(128, image.Mesh.Vertices[0].Color.A);

        image.Sprite = Assets.Load<Sprite>("UI/Ranks/tiger");
        Assert.NotSame(koi, image.Material);
        image.Sprite = Assets.Load<Sprite>("UI/Icons/flag");
        GameLoop.AdvanceFor(0.1f);
        // The flag has no prepared hologram, so the material is dropped, with one warning in all
        // and not one for each frame.
        Assert.Null(image.Material);
        Assert.Single(Warnings);
    }

    [Fact]
    public void ABurstLightsAGlowForItsLongestTimeAndAWrongMaterialDrawsNothing()
    {
        var glow = Kit<UiAttentionGlow>("AttentionGlow", """rayCount="100" """);
        glow.Burst(Color.Red, 1f);
        glow.Burst(Color.Red, 0f);
        GameLoop.AdvanceFor(0.9f);
        // The second burst, of no length, must not cut the first short, so the glow is still full
        // at 0.9 seconds. The 100 rays asked for are held to 32 with 4 vertices each, beside 4
        // others.
        Assert.Equal((1f, 4 + 32 * 4), (glow.Visibility, glow.Mesh.VertexCount));

        GameLoop.AdvanceFor(0.4f);
        glow.Material = UiMaterials.Plain;
        Assert.Equal((0f, 0), (glow.Alpha, glow.Mesh.VertexCount));
    }

    [Fact]
    public void AMarqueeShowsItsEndAndComesBack()
    {
        var marquee = Kit<MarqueeLabel>("Marquee");
        var label = marquee.Node.FindInChildren<Text>().Rect;
        GameLoop.AdvanceFor(marquee.ForwardPassSeconds + 0.1f);
        // At the end of the pass the label's right edge stands 4 units beyond the viewport's.
        Assert.Equal(marquee.Viewport.ScreenRect.XMax + 4, label.ScreenRect.XMax, 0.1f);
        GameLoop.AdvanceFor(1.3f);
        Assert.Equal(0f, label.Position.X);
    }

    [Fact]
    public void TheCabinTakesItsWidgetsOutOfTheHudOnce()
    {
        WriteContent(CabinOverlay.HudTemplatePath + ".xml", """
            <Node fill="0">
              <Image name="Shared"><Use src="UI/Hud/SteeringBar"/><Node name="Own"><GaugeClusterHost size="300 300"/></Node></Image>
            </Node>
            """);
        var cabin = Show("""<CabinOverlay fill="0"/>""").Get<CabinOverlay>();
        cabin.EnterShowroom();
        cabin.EnterShowroom();
        cabin.TickShowroom(Time.Step, 900, 7000);
        GameLoop.Advance();

        // Entering twice must not double anything. The steering bar comes by itself, the gauges
        // with the node Own around them, and the Shared image that held both stays behind.
        Assert.Equal([cabin.Steering.Node, cabin.Gauges.Node.Parent], cabin.Node.Children.ToArray());
        Assert.False(cabin.Steering.Enabled);
    }

    [Theory]
    [InlineData("TopRail", 999, -1)]
    [InlineData("BottomRail", 0, 1)]
    public void NoLineShinesThroughARailsGround(string rail, int edge, int inwards)
    {
        Screen.Size = new Int2(562, 1000);
        Show($"""<Node fill="0"><Image fill="0"/><Use src="UI/Kit/{rail}"/></Node>""");
        Texture picture = Pictures.Capture();
        int[] tones = [.. Enumerable.Range(0, 80).Select(row => (int)picture.At(0.3f, (edge + inwards * row + 0.5f) / 1000f).G)];
        // The rows go from the screen's edge inwards and may only grow lighter or stay equal. A
        // bright line with darker rows after it would change places when sorted.
        Assert.Equal(tones.Order(), tones);
    }

    [Fact]
    public void TheCataloguesHaveAllTheirPictures()
    {
        var ranks = Assets.Load<RankBadgeCatalog>("Ranked/RankBadgeCatalog");
        Assert.All(Assets.LoadAll<VehicleUpgradeDefinition>("Upgrades"), part => Assert.NotNull(part.Icon));
        Assert.All(CouponWallet.Categories, category => Assert.NotNull(CouponPresentation.Icon(category)));
        Assert.All(BadgeCatalog.All, badge => Assert.True(badge.RowSprite != null && badge.CaseSprite != null));
        Assert.NotNull(BoosterArtwork.Icon);
        // Steps of 10 cover ratings from 0 to 2990; the tier found for each needs a badge and a
        // hologram prepared for its art.
        Assert.All(Enumerable.Range(0, 300).Select(step => RankedLadder.ForElo(step * 10)), tier =>
            Assert.True(ranks.For(tier) != null && ranks.HologramFor(tier).TryGet(ranks.ArtFor(tier), out _)));
    }
}
