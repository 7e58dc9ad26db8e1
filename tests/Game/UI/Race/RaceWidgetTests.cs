/*
 * Checks the level ring, crop fitting, track meshes, minimap projection and turntable against
 * numbers worked out by hand. The ring is instantiated on a canvas, while the rest are called
 * directly. Time passes where a test calls Seek or Tick, so the expected values do not hang on
 * real frames.
 */
using Vantor.UI.Race;
using Vantor.UI.Widgets;

namespace Vantor.Tests;

public sealed class RaceWidgetTests : SceneTest
{
    /// <summary>
    /// First and last point coincide, so the five points make four sides. On the ground it spans
    /// 100 by 50; y only adds height.
    /// </summary>
    static readonly Vector3[] Loop = [new(0, 0, 0), new(100, 10, 0), new(100, 20, 50), new(0, 10, 50), new(0, 0, 0)];

    [Fact]
    public void The_level_ring_flips_at_most_three_times_and_tells_each_once()
    {
        var ring = Assets.Load<Template>("UI/Race/LevelRing").Instantiate<LevelRing>(Canvas.Create("Canvas").Node);
        List<int> reached = [];
        ring.LevelReached += reached.Add;
        ring.Play(0, 2000, 0.8f, unlocks: 0);
        ring.Seek(1.01f);
        // Going back and then completing passes the same levels again, yet none may be reported
        // twice.
        ring.Seek(0f);
        ring.Complete();
        Assert.Equal([2, 3, PlayerProgression.Evaluate(2000).Level], reached);
        Assert.Equal(2.7f, ring.Duration, 3);
    }

    [Fact]
    public void A_crop_is_fitted_to_its_slot()
    {
        // The crop's aspect is 0.8 × 2 / 0.4 = 4, the slot's 3. So the height grows to 0.533, then
        // both sides by 1.08, about the unmoved centre (0.5, 0.5).
        Rect fitted = SetupOptionView.FitCrop(new Rect(0.1f, 0.3f, 0.8f, 0.4f), new Vector2(300f, 100f), textureAspect: 2f);
        Assert.Equal([0.068f, 0.212f, 0.864f, 0.576f], from side in new[] { fitted.X, fitted.Y, fitted.Width, fitted.Height }
                                                       select MathF.Round(side, 3));
    }

    [Fact]
    public void A_pass_model_faces_outwards_and_stands_on_its_base()
    {
        // The repeated point must do no harm. The length of 100 is scaled to 1, and the width of
        // 0.03375 comes on top of it.
        Mesh mesh = TrackPreviewMeshBuilder.Build([new(0, 5, 0), new(0, 5, 0), new(0, 5, 100)]);
        Assert.True(Vector3.Distance(new Vector3(0.03375f, 0.12f, 1.03375f), mesh.Bounds.Size) < 1e-4f);
        Vector3[] points = mesh.ReadPositions();
        foreach (Vector3[] face in mesh.ReadTriangles().Select(index => points[index]).Chunk(3))
            Assert.True(Vector3.Dot(Vector3.Cross(face[1] - face[0], face[2] - face[0]), face[0] - mesh.Bounds.Center) > 0f);
        // Points that differ only in height have no length on the ground, hence no mesh.
        Assert.Null(TrackPreviewMeshBuilder.Build([new(0, 0, 0), new(0, 9, 0)]));
    }

    [Theory]
    [InlineData(1, 3, 3)]
    [InlineData(3, 2, 4)]
    [InlineData(-1, -1, 5)]
    [InlineData(0, 5, 5)]
    [InlineData(2, 2, null)]
    public void A_stage_overlay_covers_its_span(int start, int end, int? points)
    {
        Mesh overlay = TrackPreviewMeshBuilder.BuildStageOverlay(Loop, start, end, reverse: false, Color.Cyan, Color.White, 0.05f);
        // Span 3 to 2 runs over the seam through points 3, 4, 1 and 2, since 0 equals 4. A null
        // count makes the whole sum null, which matches a missing overlay.
        Assert.Equal(2 * points + 36, overlay?.VertexCount);
    }

    /// <summary>
    /// Both axes share the scale 0.84 / 100: x reaches 0.5 + 50 × 0.0084 = 0.92, z 0.5 + 25 ×
    /// 0.0084 = 0.71.
    /// </summary>
    [Fact]
    public void The_minimap_leaves_a_margin() =>
        Assert.True(Vector2.Distance(new(0.92f, 0.71f), TrackMinimapProjection.FromLocalPoints(Loop).Project(Loop[2])) < 1e-4f);

    [Fact]
    public void A_flick_is_limited_and_eases_back_to_the_idle_spin()
    {
        var turntable = new Turntable(idleSpin: 9f);
        turntable.BeginDrag();
        turntable.Drag(new Vector2(100f, 0f));
        turntable.EndDrag();
        turntable.Tick(1f / 60f);
        // At -0.28 degrees a pixel the yaw goes to -28, wrapped to 332. The speed would be -1680
        // degrees a second, so it is held at -540.
        Assert.Equal((332f, -540f), (turntable.Yaw, turntable.SpinVelocity));
        turntable.Tick(1f);
        Assert.Equal(9f - 549f * MathF.Exp(-2.8f), turntable.SpinVelocity, 2);

        // Else the pass, which can be seen through, would be shown in four places at once.
        Assert.True(Graphics.MovesSwiftly);
        Graphics.MovesSwiftly = false;
        turntable.Tick(1f / 60f);
        Assert.False(Graphics.MovesSwiftly);
    }

    [Fact]
    public void A_model_keeps_the_pace_of_the_hand_wherever_in_a_frame_it_lets_go()
    {
        var turntable = new Turntable(idleSpin: 0f);
        turntable.BeginDrag();
        foreach (float pixels in new[] { 20f, 0f, 20f, 10f, 10f, 1f })
        {
            turntable.Drag(new Vector2(pixels, 0f));
            if (pixels == 1f) turntable.EndDrag();
            turntable.Tick(1f / 60f);
        }
        // The last frame holds just 1 pixel because the hand left early in it; the swing must
        // still be near 10 pixels a frame, or -168 degrees a second.
        Assert.InRange(turntable.SpinVelocity / (-0.28f * 10f * 60f), 0.85f, 1.1f);
    }

    [Fact]
    public void A_hand_that_stops_before_it_lets_go_gives_no_swing()
    {
        var turntable = new Turntable(idleSpin: 9f);
        turntable.BeginDrag();
        turntable.Drag(new Vector2(100f, 0f));
        turntable.Tick(1f / 60f);
        turntable.Tick(0.5f);
        turntable.EndDrag();
        Assert.Equal(0f, turntable.SpinVelocity, tolerance: 9f);
    }
}
