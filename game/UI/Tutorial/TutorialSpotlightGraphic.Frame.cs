/*
 * Builds the animated frame round one hole of the spotlight. Its look follows from the hole's age,
 * the pulse and the denied flash, so nothing is stored per hole. The parts share the outline in
 * poly: Outline or ChamferedRect fills it, and the strokes, glows and comets after it use what it
 * holds, so their order matters.
 */
using static Vantor.Engine.Maths;
using static Vantor.UI.Widgets.UiVectorMesh;

namespace Vantor.UI.Tutorial;

// The frame round a hole: it locks on, pings once, and then keeps drawing the eye.
public sealed partial class TutorialSpotlightGraphic
{
    const float LockSeconds = 0.34f, PingStart = 0.22f, PingSeconds = 0.55f;
    const float BracketStartGap = 72f, BracketRestGap = 12f, EdgeMargin = 8f;
    const float FocusStart = 0.77f, FocusPeriod = 1.45f, FocusRest = 1.4f, FocusReach = 64f;
    const float CometLapSeconds = 2.4f;
    const int CometSegments = 10;

    /// <summary>How much a corner's cut lengthens for each unit that the outline grows.</summary>
    const float CutGrowth = 0.414f;

    void AddTargetFrame(UiMesh mesh, Hole hole)
    {
        hole.Cut = ClampCut(hole);
        float age = hole.Age, locked = Clamp01(age / LockSeconds), white = 0.7f * deniedFlash;
        // While locking on, the frame drops to 0.35 for about a third of each of 37 cycles a
        // second. At age 0.1 the cycle stands at 0.7 and it is bright, at 0.11 it stands at 0.07
        // and it is dim.
        float flicker = age >= LockSeconds || Repeat(37f * age, 1f) > 0.3f ? 1f : 0.35f;
        float alpha = flicker * Clamp01((age - 0.06f) / 0.22f), glow = alpha * (0.75f + 0.25f * pulse01);

        Outline(hole, grow: 0f);
        AddGlow(mesh, 0f, -22f, Cyan.WithAlpha(0.22f * alpha));
        AddGlow(mesh, 0f, 34f + 8f * pulse01, Color.Lerp(Deep, Core, white).WithAlpha(0.16f * glow));
        AddGlow(mesh, 0f, 14f, Color.Lerp(Cyan, Core, white).WithAlpha(0.55f * glow));

        // The violet copy shakes by up to 4 units until the frame has locked, then rests slightly
        // beside it. A denied touch pushes it out again.
        float shift = 4f * deniedFlash + 4f * MathF.Sin(90f * age) * (1f - locked) + 1.6f + 1.2f * pulse01;
        ChamferedRect(new Rect(hole.Rect.Min + new Vector2(shift, -0.5f * shift), hole.Rect.Size), hole.Cut, poly);
        AddStroke(mesh, 1.2f, Violet.WithAlpha(0.55f * alpha));

        // The shifted copy has overwritten poly. The strokes and the comets need the true outline
        // back.
        Outline(hole, grow: 0f);
        AddStroke(mesh, 1.8f, Color.Lerp(Cyan, Core, white + 0.2f * pulse01).WithAlpha(alpha));
        AddStroke(mesh, 0.6f, Core.WithAlpha(0.8f * alpha));
        AddComets(mesh, age, alpha);
        AddBrackets(mesh, hole, Easing.OutBack(locked), flicker, white);
        AddPing(mesh, hole);
        AddFocusLines(mesh, hole);
        AddEdgeTicks(mesh, hole.Rect, alpha);
    }

    void Outline(Hole hole, float grow) => ChamferedRect(Around(hole, grow), hole.Cut + CutGrowth * grow, poly);

    // What reaches beyond the screen would be cut off there.
    Rect Around(Hole hole, float gap) => hole.Rect.Grown(gap).Intersection(Rect.Local.Grown(-EdgeMargin));

    /// <summary>
    /// Runs along whatever outline poly holds, so it must follow Outline directly.
    /// </summary>
    void AddComets(UiMesh mesh, float age, float alpha)
    {
        float perimeter = 0f;
        for (int i = 0; i < poly.Length; i++) perimeter += EdgeLength(i);
        if (perimeter < 1f) return;
        // A trail is 18 percent of the way round, at most 260 units: a perimeter of 1000 gives
        // 180, in ten steps of 18.
        float step = Math.Min(0.18f * perimeter, 260f) / CometSegments;
        for (int comet = 0; comet < 2; comet++)
        {
            // The far end of the trail; the head runs a full trail ahead. The second comet is half
            // a lap behind or ahead. Early on this is negative, and Repeat wraps it.
            float end = perimeter * (age / CometLapSeconds + 0.5f * comet) - step * CometSegments;
            for (int i = 0; i < CometSegments; i++)
            {
                float heat = (i + 1f) / CometSegments;
                Vector2 from = PointAlong(Repeat(end + step * i, perimeter)), to = PointAlong(Repeat(end + step * (i + 1), perimeter));
                Color core = Color.Lerp(Cyan, Core, heat).WithAlpha(heat * heat * alpha);
                AddPolylineBand(mesh, [from, to], 2, 2.2f + 3f * heat, core, Cyan.WithAlpha(0f));
            }
        }
    }

    float EdgeLength(int edge) => Vector2.Distance(poly[edge], poly[(edge + 1) % poly.Length]);

    /// <summary>
    /// Expects a distance from 0 up to the perimeter. The last edge takes whatever is left, so
    /// rounding can't lead past the array.
    /// </summary>
    Vector2 PointAlong(float distance)
    {
        int edge = 0;
        while (edge < poly.Length - 1 && distance > EdgeLength(edge)) distance -= EdgeLength(edge++);
        return Vector2.Lerp(poly[edge], poly[(edge + 1) % poly.Length], InverseLerp(0f, EdgeLength(edge), distance));
    }

    void AddBrackets(UiMesh mesh, Hole hole, float settle, float flicker, float white)
    {
        // Unclamped, because the easing overshoots 1: the brackets close from 72 to a little
        // inside 12 and spring back.
        float gap = LerpUnclamped(BracketStartGap, BracketRestGap, settle) + 3f * pulse01 + 10f * deniedFlash;
        Rect box = Around(hole, gap);
        float side = Math.Min(box.Width, box.Height), arm = Clamp(0.22f * side, 18f, 64f);
        // Cut and arm together stay within half the shorter side, so that brackets don't run into
        // each other. A side of 100 gives an arm of 22 and a cut of at most 28. On very small
        // boxes the cut ends at 0 and the arm keeps its least length of 18.
        float cut = Math.Max(0f, Math.Min(hole.Cut + CutGrowth * gap, 0.5f * side - arm));
        float alpha = Clamp01(1.5f * settle) * flicker;
        Color glow = Color.Lerp(Cyan, Core, white).WithAlpha(0.35f * alpha);
        Color line = Color.Lerp(Cyan, Core, white + 0.4f).WithAlpha(alpha), core = Color.Lerp(Core, Color.White, white).WithAlpha(alpha);
        for (int corner = 0; corner < 4; corner++)
        {
            // Corners 0 to 3 become (0,0), (1,0), (0,1) and (1,1). The two directions below then
            // point inwards from each of them.
            var share = new Vector2(corner % 2, corner / 2);
            Vector2 tip = box.PointAt(share), across = new(1f - 2f * share.X, 0f), upright = new(0f, 1f - 2f * share.Y);
            ReadOnlySpan<Vector2> path = [tip + upright * (cut + arm), tip + upright * cut, tip + across * cut, tip + across * (cut + arm)];
            AddPolylineBand(mesh, path, path.Length, 11f, glow, glow.WithAlpha(0f));
            AddPolylineBand(mesh, path, path.Length, 3.2f, line, line);
            AddPolylineBand(mesh, path, path.Length, 1.4f, core, core);
        }
    }

    void AddPing(UiMesh mesh, Hole hole)
    {
        // Falls from 1 to 0 between the ages 0.22 and 0.77; outside that span there is no ping.
        float left = 1f - (hole.Age - PingStart) / PingSeconds;
        if (left is <= 0f or >= 1f) return;
        // Grows from 8 to 98, fast at first: halfway in time it is already at 75.5.
        Outline(hole, grow: 8f + 90f * (1f - left * left));
        AddStroke(mesh, 1.5f, Cyan.WithAlpha(0.7f * left));
        AddGlow(mesh, 1.5f, 16f, Cyan.WithAlpha(0.28f * left));
    }

    void AddFocusLines(UiMesh mesh, Hole hole)
    {
        // Passes 1 after 1.45 seconds and runs on to nearly 2 during the rest, where the strength
        // is 0 and nothing is drawn.
        float closed = Repeat(hole.Age - FocusStart, FocusPeriod + FocusRest) / FocusPeriod;
        float strength = 0.75f * SmoothRamp(0f, 0.45f, closed) * (1f - SmoothRamp(0.7f, 1f, closed));
        if (hole.Age < FocusStart || strength <= 0.01f) return;
        // Closes in from 67 units to 3, slowing as it arrives. The first round starts as the ping
        // ends.
        Outline(hole, grow: 3f + FocusReach * Square(1f - closed));
        AddStroke(mesh, 1.2f, Color.Lerp(Cyan, Core, 0.3f).WithAlpha(strength));
        AddGlow(mesh, 1.2f, 10f, Cyan.WithAlpha(0.35f * strength));
    }

    void AddEdgeTicks(UiMesh mesh, Rect hole, float alpha)
    {
        // Half a dash: the whole is 18 percent of the hole's width, at most 34 units.
        var half = new Vector2(Math.Min(0.18f * hole.Width, 34f) / 2f, 0f);
        for (int side = -1; side <= 1; side += 2)
        {
            Vector2 middle = hole.Center + Vector2.UnitY * (side * (hole.Height / 2f + 22f + 3f * pulse01));
            AddPolylineBand(mesh, [middle - half, middle + half], 2, 5f, Cyan.WithAlpha(0.9f * alpha), Cyan.WithAlpha(0f));
        }
    }
}
