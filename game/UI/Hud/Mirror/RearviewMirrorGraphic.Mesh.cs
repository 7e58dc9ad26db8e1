/*
 * Draws the mirror as one mesh, painted from back to front: glass, hills and road, pursuers,
 * glare, sheen and rim. Shapes are laid out in shares of the glass and turned into points by
 * PointAt, so they follow its size. The sky colours, view yaw, bend, time and pursuer slots are
 * read from the class's state, and every layer is multiplied by Color so that the whole graphic
 * tints and fades as one.
 */
using Vantor.UI.Widgets;

namespace Vantor.UI.Hud;

public sealed partial class RearviewMirrorGraphic
{
    const int GlowSegments = 14;
    const float SmallestSide = 8f, GlareFrom = 0.72f, SkyShare = 0.62f, MostBend = 0.15f;

    /// <summary>As high as followers would shrink to a point, so that even the furthest stands on the road.</summary>
    const float Horizon = 0.62f;

    static readonly Color GlassTop = new(0.1f, 0.15f, 0.21f), GlassBottom = new(0.04f, 0.05f, 0.064f);
    static readonly Color FrameRim = new(0.62f, 0.68f, 0.76f), SheenColor = new(0.85f, 0.92f, 1f), HeadlightCore = new(1f, 0.99f, 0.95f);

    static readonly Color GreenWoods = new(0.2f, 0.38f, 0.3f), DuskyWoods = new(0.36f, 0.22f, 0.34f), Shadow = new(0.03f, 0.04f, 0.06f);

    // Clockwise from the top left.
    [Authored] Vector4 cut;
    [Authored] float rimWidth = 4f;

    protected override void BuildMesh(UiMesh mesh)
    {
        Rect glass = Rect.Local;
        // Below 8 units a side nothing is drawn, which also keeps the divisions by the glass's
        // size away from zero.
        if (glass.Width < SmallestSide || glass.Height < SmallestSide) return;
        Convex outline = Convex.Cut(glass, cut);
        BuildGlass(mesh, outline, glass);
        BuildRoad(mesh, glass);

        // Marks where the pursuers' vertices begin, so that only they are pulled inside the
        // outline afterwards.
        int firstGlow = mesh.VertexCount;
        // The nearest comes last, in front of the other.
        int front = slots[0].Proximity >= slots[1].Proximity ? 0 : 1;
        foreach (int i in (ReadOnlySpan<int>)[1 - front, front])
            if (slots[i].Presence > 0.01f) BuildPursuer(mesh, glass, slots[i]);
        foreach (ref SlimVertex vertex in mesh.Vertices[firstGlow..]) KeepInside(ref vertex, outline.Points);

        // These lie over the cars, as light on the glass would, and the rim comes last to cover
        // the edges of all layers.
        BuildGlare(mesh, outline);
        BuildSheen(mesh, outline, glass, foot: 0.06f, width: 0.12f, opacity: 0.07f);
        BuildSheen(mesh, outline, glass, foot: 0.23f, width: 0.04f, opacity: 0.05f);
        mesh.Rim(outline.Points, rimWidth, FrameRim * Color);
    }

    /// <summary>
    /// Pushes a vertex back over each edge it lies beyond, by its distance from that edge: 3 units
    /// outside become 0, while a point inside gives a negative distance and stays. This needs a
    /// convex outline whose winding makes the perpendiculars point inwards. Triangles are squeezed
    /// against the edge, not cut, so no vertices are added.
    /// </summary>
    static void KeepInside(ref SlimVertex vertex, ReadOnlySpan<Vector2> outline)
    {
        Vector2 point = vertex.Position.XY;
        for (int i = 0; i < outline.Length; i++)
        {
            Vector2 inwards = (outline[(i + 1) % outline.Length] - outline[i]).Normalized().Perpendicular;
            point += inwards * MathF.Max(0f, Vector2.Dot(outline[i] - point, inwards));
        }
        vertex.Position = new Vector3(point, 0f);
    }

    // By night it is next to none, and woods and road are dark.
    float Daylight => Maths.Clamp01(0.3f * skyLow.R + 0.6f * skyLow.G + 0.1f * skyLow.B);

    // Under a red sky trees turn violet.
    Color Woods => Color.Lerp(GreenWoods, DuskyWoods, Maths.Clamp01(6f * (skyLow.R - skyLow.G)));

    // The ground is a little lighter than the upper glass. Two halves cost less than one glass with the ground laid over it.
    void BuildGlass(UiMesh mesh, in Convex outline, Rect glass)
    {
        (float horizon, Color middle) = (glass.PointAt(new Vector2(0f, Horizon)).Y, Color.Lerp(GlassBottom, GlassTop, 0.5f));
        Convex sky = outline.Above(horizon), ground = outline.Below(horizon);
        (Color low, Color high) = (Color.Lerp(middle, skyLow, SkyShare), Color.Lerp(GlassTop, skyHigh, SkyShare));
        mesh.FillHard(sky.Points, new Shade(low * Color, high * Color, horizon, glass.YMax));
        // The ground is lightened by 5 percent at night and up to 27 percent in full daylight.
        float lit = 0.05f + 0.22f * Daylight;
        (Color near, Color far) = (Color.Lerp(GlassBottom, SheenColor, lit), Color.Lerp(middle, SheenColor, lit));
        mesh.FillHard(ground.Points, new Shade(near * Color, far * Color, glass.YMin, horizon));
    }

    // Without the road and the woods beside it, an empty mirror would be a black box.
    void BuildRoad(UiMesh mesh, Rect glass)
    {
        const float Edge = 0.005f;    // under the rim, so that no soft edge of a hill shows outside
        drawnYaw = viewYaw;
        // The point where road and lines meet. It moves with yaw and bend, a bend of 1 shifting it
        // by 15 percent of the width, and is held between 5 and 95 percent so that the road cannot
        // run out of the glass.
        Vector2 horizon = glass.PointAt(new Vector2(Math.Clamp(0.5f + viewYaw * yawShiftMax + MostBend * bend, 0.05f, 0.95f), Horizon));
        (Color far, Color near) = (Color.Lerp(GlassBottom, skyLow, 0.3f), Color.Lerp(GlassBottom, skyHigh, 0.12f));
        (far, near) = (Color.Lerp(far, Woods, 0.4f * Daylight) * Color, Color.Lerp(near, Woods, 0.85f * Daylight) * Color);
        // The far hill goes first so that the near ones overlap its feet. All three keep their
        // place while the road's vanishing point moves.
        BuildHill(mesh, glass, far, [new(0.3f, Horizon), new(0.42f, 0.72f), new(0.53f, 0.76f), new(0.66f, 0.71f), new(0.8f, Horizon)]);
        BuildHill(mesh, glass, near, [new(Edge, Horizon), new(Edge, 0.82f), new(0.11f, 0.85f), new(0.24f, 0.8f), new(0.34f, 0.7f), new(0.38f, Horizon)]);
        BuildHill(mesh, glass, near, [new(0.68f, Horizon), new(0.75f, 0.72f), new(0.86f, 0.78f), new(1f - Edge, 0.77f), new(1f - Edge, Horizon)]);
        (Vector2 left, Vector2 right) = (glass.PointAt(new(0.16f, 0f)), glass.PointAt(new(0.84f, 0f)));
        mesh.Fill([left, right, horizon], SheenColor.WithAlpha(0.08f) * Color);
        Color line = SheenColor.WithAlpha(0.4f) * Color;
        mesh.Stroke([Vector2.Lerp(left, horizon, 0.08f), horizon], 3f, line);
        mesh.Stroke([Vector2.Lerp(right, horizon, 0.08f), horizon], 3f, line);
        Vector2 middle = glass.PointAt(new(0.5f, 0f));
        // The nearer dash is longer and thicker than the further one, which gives the centre line
        // its depth.
        mesh.Stroke([Vector2.Lerp(middle, horizon, 0.1f), Vector2.Lerp(middle, horizon, 0.42f)], 5f, line);
        mesh.Stroke([Vector2.Lerp(middle, horizon, 0.6f), Vector2.Lerp(middle, horizon, 0.78f)], 3f, line);
    }

    /// <summary>
    /// Overwrites the given shares with points on the glass, so an outline can be used only once.
    /// </summary>
    static void BuildHill(UiMesh mesh, Rect glass, Color color, Span<Vector2> outline)
    {
        foreach (ref Vector2 point in outline) point = glass.PointAt(point);
        mesh.Fill(outline, color);
    }

    void BuildPursuer(UiMesh mesh, Rect glass, in PursuerSlot slot)
    {
        // Nearness sets size and place, while Proximity and Presence set opacity. A car fades in
        // over the first tenth of Proximity: 0.05 at full Presence gives 0.5.
        float near = slot.Nearness, opacity = Maths.Clamp01(slot.Proximity / 0.1f) * slot.Presence;
        float spread = glass.Width * Maths.Lerp(0.03f, 0.145f, near), radius = glass.Height * Maths.Lerp(0.11f, 0.3f, near);
        // The noise is centred on zero, and the slot's seed gives each car a movement of its own.
        // The furthest car bounces a quarter as much as the nearest.
        float bounce = (0.25f + 0.75f * near) * (Noise.Perlin(time * 6.5f, slot.Seed) - 0.5f) * 0.05f;
        float wander = (Noise.Perlin(time * 0.9f, slot.Seed + 5.1f) - 0.5f) * 0.02f;
        // The yaw shifts car and road alike. A lateral of 1 moves a car by 32 percent of the width
        // when near but by about 13 percent when far, as the road narrows towards the horizon.
        float across = 0.5f + viewYaw * yawShiftMax + slot.Lateral * 0.32f * (0.4f + 0.6f * near) + wander;
        // Without bounce the height runs from 0.6, just under the horizon, down to 0.44 for the
        // nearest.
        Vector2 centre = glass.PointAt(new Vector2(across, 0.6f - 0.16f * near - bounce));

        // The body goes first, then one wide glow, then the lamps, so that the light lies over the
        // paint.
        BuildBody(mesh, centre, spread, slot.Paint, opacity);
        Color body = slot.Tint.WithAlpha((0.1f + 0.22f * near) * opacity);
        AddGlow(mesh, centre, new Vector2(spread + 1.9f * radius, 1.7f * radius), body, middleShare: 0.45f, body.Faded(0.55f));
        for (int side = -1; side <= 1; side += 2)
        {
            // The side enters the noise as well, so the two lamps do not flicker in step.
            float lit = opacity * (0.92f + 0.08f * Noise.Perlin(time * 10f, 13.7f * side + slot.Seed));
            Vector2 lamp = centre + new Vector2(side * spread, 0f);
            AddGlow(mesh, lamp, new Vector2(radius), HeadlightCore.WithAlpha(lit), middleShare: 0.62f, slot.Tint.WithAlpha(0.92f * lit));
        }
    }

    // By day two lamps alone would float over the road.
    void BuildBody(UiMesh mesh, Vector2 centre, float spread, Color paint, float opacity)
    {
        // Leaves 12 percent of the paint at night and up to 87 percent by day.
        float lit = 0.12f + 0.75f * Daylight;
        Color roof = Color.Lerp(Shadow, paint, lit), front = Color.Lerp(Shadow, paint, 0.85f * lit), glass = Color.Lerp(Shadow, skyLow, 0.3f * lit);
        // Outlines are in units of spread around the centre, which puts the lamps at -1 and 1.
        // Roof, window, front and the shadow beneath are layered in this order.
        Fill([new(-1.08f, 0.35f), new(-0.8f, 0.98f), new(0.8f, 0.98f), new(1.08f, 0.35f)], roof);
        Fill([new(-0.95f, 0.4f), new(-0.74f, 0.86f), new(0.74f, 0.86f), new(0.95f, 0.4f)], glass);
        Fill([new(-1.3f, -0.8f), new(-1.4f, -0.3f), new(-1.36f, 0.26f), new(-1.1f, 0.45f), new(1.1f, 0.45f), new(1.36f, 0.26f), new(1.4f, -0.3f), new(1.3f, -0.8f)],
            front);
        Fill([new(-1.2f, -0.8f), new(-1.1f, -0.42f), new(1.1f, -0.42f), new(1.2f, -0.8f)], Shadow);

        void Fill(Span<Vector2> outline, Color color)
        {
            foreach (ref Vector2 point in outline) point = centre + point * spread;
            mesh.Fill(outline, color.WithAlpha(opacity) * Color);
        }
    }

    /// <summary>
    /// A fan from the hub to an inner ring and a band from there to a transparent outer ring: 29
    /// vertices for 14 segments. middleShare says how far out the inner ring lies.
    /// </summary>
    void AddGlow(UiMesh mesh, Vector2 centre, Vector2 radii, Color core, float middleShare, Color middle)
    {
        int hub = mesh.Add(centre, core * Color);
        Color32 ring = middle * Color;
        for (int i = 0; i < GlowSegments; i++)
        {
            Vector2 spoke = Vector2.FromAngle(360f * i / GlowSegments) * radii;
            // Each segment adds two vertices, inner then outer, so the inner one of segment i is
            // hub + 1 + 2i. The remainder leads the last segment back to the first. Indices may
            // point to vertices still to come, so nothing else may be added to the mesh during
            // this loop.
            int here = mesh.Add(centre + spoke * middleShare, ring), next = hub + 1 + 2 * ((i + 1) % GlowSegments);
            mesh.Add(centre + spoke, ring.WithAlpha(0));
            mesh.AddTriangle(hub, here, next);
            mesh.AddQuad(here, here + 1, next + 1, next);
        }
    }

    /// <summary>
    /// Tints the whole glass when a car is close. The strongest glare wins instead of adding up: a
    /// nearness of 0.86 at full Presence gives 0.5, thus an opacity of 0.06 before the flicker.
    /// </summary>
    void BuildGlare(UiMesh mesh, in Convex outline)
    {
        (float strongest, Color tint) = (0f, HeadlightCore);
        foreach (PursuerSlot slot in slots)
        {
            float glare = Maths.InverseLerp(GlareFrom, 1f, slot.Nearness) * slot.Presence;
            if (glare > strongest) (strongest, tint) = (glare, slot.Tint);
        }
        float flicker = 0.9f + 0.1f * Noise.Perlin(time * 12f, 91.3f);
        if (strongest > 0.01f) mesh.FillHard(outline.Points, tint.WithAlpha(strongest * 0.12f * flicker) * Color);
    }

    /// <summary>
    /// Lays a slanted stripe of light over the glass; foot and width are shares of the glass's
    /// width.
    /// </summary>
    void BuildSheen(UiMesh mesh, in Convex outline, Rect glass, float foot, float width, float opacity)
    {
        Convex stripe = outline.Strip(glass.PointAt(new Vector2(foot, 0f)), width * glass.Width, 0.24f * glass.Width / glass.Height);
        mesh.Fill(stripe.Points, SheenColor.WithAlpha(opacity) * Color);
    }
}
