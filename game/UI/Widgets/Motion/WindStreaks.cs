/*
 * Draws streaks as gradient quads whose places follow from the time and strength last given to
 * Blow, with no state for a single streak. BuildMesh derives depth, phase and height from the
 * index, and a nearer streak is longer, thicker, faster and brighter.
 */
namespace Vantor.UI.Widgets;

/// <summary>Streaks of wind that rush sideways through its rect, so that what stands before them seems to drive. Its owner moves them.</summary>
public sealed class WindStreaks : Graphic
{
    const float RowStep = 0.618034f, PhaseStep = 0.414214f, DepthStep = 0.754878f;    // no two streaks fall into step
    const float FarthestShare = 0.35f;

    [Authored] int count = 16;
    [Authored] float longest = 420f, thickest = 9f, unitsPerSecond = 1500f;
    [Authored] bool toTheLeft, leaning;

    float seconds, strength;

    /// <param name="strength">From 0, no wind, to 1.</param>
    public void Blow(float seconds, float strength)
    {
        if (strength > 0f) Change(ref this.seconds, seconds);
        Change(ref this.strength, strength);
    }

    protected override void BuildMesh(UiMesh mesh)
    {
        if (strength <= 0f) return;
        var rect = Rect.Local;
        // The room gives up the sideways shift that leaning adds at full height.
        float lean = leaning ? Text.Lean : 0f, room = rect.Width - lean * rect.Height;
        for (int i = 0; i < count; i++)
        {
            float near = Maths.Lerp(FarthestShare, 1f, Maths.Repeat(i * DepthStep, 1f)), length = longest * near;
            // The head runs on to room + length, so a streak leaves completely before it starts
            // again. With room 1000 and length 400, a head at 1200 has its tail at 800 and is cut
            // to 800..1000.
            float head = Maths.Repeat(seconds * unitsPerSecond * near + i * PhaseStep * room, room + length), tail = head - length;
            float from = Math.Max(tail, 0f), to = Math.Min(head, room);
            if (to <= from) continue;

            float up = rect.Height * Maths.Repeat((i + 0.5f) * RowStep, 1f), half = thickest * near / 2f;
            // Alpha follows the place along the uncut streak, so cutting does not squeeze the
            // gradient: in that example it ends at half strength.
            Color faint = Color.Faded(strength * near * (from - tail) / length), bright = Color.Faded(strength * near * (to - tail) / length);
            if (toTheLeft) (from, to) = (room - from, room - to);
            var row = rect.Min + new Vector2(lean * up, up);
            UiVectorMesh.AddGradientQuad(
                mesh, row + new Vector2(from, -half), row + new Vector2(from, half), row + new Vector2(to, half), row + new Vector2(to, -half),
                faint, bright);
        }
    }
}
