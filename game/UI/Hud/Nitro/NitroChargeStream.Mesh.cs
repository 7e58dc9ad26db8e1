/*
 * Builds the stream's mesh: one quad for each live wisp, then one for the halo at the intake. It
 * only reads the wisps, haloPulse and haloTint that Tick and the reset leave behind, so a change
 * to them shows only after MarkMeshDirty.
 */
namespace Vantor.UI.Hud;

// Each vertex tells the shader: along, across, seed, life.
public sealed partial class NitroChargeStream
{
    const string RequiredShaderName = "Vantor/UI/NitroChargeStream";

    /// <summary>The life that marks a quad as the halo.</summary>
    const float HaloLife = -1f;

    [Authored(Optional = true)] Texture grain;
    [Authored] float stretchSeconds = 0.05f, minimumLengthPixels = 95f, maximumLengthPixels = 240f, wispAlpha = 0.85f;
    [Authored] float haloRadiusPixels = 235f, haloAlpha = 0.34f;

    public override Texture Texture => grain;

    protected override void BuildMesh(UiMesh mesh)
    {
        // The vertex data has meaning only for this shader, so with another one nothing is drawn.
        if (Material?.Shader.FullName != RequiredShaderName) return;
        Vector2 target = Centre(intake);
        foreach (Wisp wisp in wisps.AsSpan(0, liveCount)) AddWisp(mesh, wisp, target);
        if (haloPulse > FaintestHalo) AddHalo(mesh, target);
    }

    /// <summary>
    /// Along runs from 0 at the tail to 1 at the head, and across from 0 to 1 between the sides.
    /// </summary>
    static void AddQuad(UiMesh mesh, Vector2 tail, Vector2 head, Vector2 side, Color32 color, float seed, float life)
    {
        int first = mesh.Add(tail - side, color, new Vector4(0f, 0f, seed, life));
        mesh.Add(tail + side, color, new Vector4(0f, 1f, seed, life));
        mesh.Add(head + side, color, new Vector4(1f, 1f, seed, life));
        mesh.Add(head - side, color, new Vector4(1f, 0f, seed, life));
        mesh.AddQuad(first, first + 1, first + 2, first + 3);
    }

    void AddWisp(UiMesh mesh, in Wisp wisp, Vector2 target)
    {
        // The wisp speeds up on its way: at half its life it has covered 0.3625 of the curve
        // parameter, and at the end exactly 1.
        float life = Maths.Clamp01(wisp.Age / wisp.Duration), along = 0.45f * life + 0.55f * life * life;
        Vector2 early = Vector2.Lerp(wisp.Start, wisp.Control, along), late = Vector2.Lerp(wisp.Control, target, along);
        // Blending the two blends gives a point on a quadratic Bézier curve, and twice their
        // difference is its slope there.
        Vector2 head = Vector2.Lerp(early, late, along), velocity = 2f * (late - early), direction = velocity.NormalizedOr(Vector2.Up);

        float growth = Maths.Lerp(0.45f, 1f, Maths.SmoothRamp(0f, 0.18f, life)), taper = 1f - 0.7f * Maths.SmoothRamp(0.8f, 1f, life);
        float halfWidth = wisp.Width * growth * taper / 2f, shortest = MathF.Max(minimumLengthPixels, 4f * halfWidth);
        // The bracket is the derivative of along, so this is the distance flown in stretchSeconds.
        // A slope of 600 at half life with a duration of 0.5 gives 60 pixels, which the default
        // minimum lifts to 95.
        float streak = (0.45f + 1.1f * life) * velocity.Length() / wisp.Duration * stretchSeconds;
        float length = Maths.Clamp(streak, shortest, maximumLengthPixels);
        float opacity = wispAlpha * Maths.InverseLerp(0f, 0.1f, life) * Maths.InverseLerp(1f, 0.86f, life);
        AddQuad(mesh, head - direction * length, head, direction.Perpendicular * halfWidth, wisp.Tint.WithAlpha(opacity), wisp.Seed, life);
    }

    void AddHalo(UiMesh mesh, Vector2 centre)
    {
        // Squaring makes the halo fade faster than its pulse: 0.5 gives a strength of 0.25. Its
        // life of -1 cannot clash with a wisp's, which stays within 0 to 1.
        float strength = haloPulse * haloPulse;
        Vector2 reach = Vector2.Right * ((0.86f + 0.2f * strength) * haloRadiusPixels);
        AddQuad(mesh, centre - reach, centre + reach, reach.Perpendicular, haloTint.WithAlpha(strength * haloAlpha), haloPulse, HaloLife);
    }
}
