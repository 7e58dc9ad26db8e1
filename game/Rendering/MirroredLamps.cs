namespace Vantor.Rendering;

/// <summary>
/// The lamps that a wet road mirrors, which are the selected ones of the level, all in the best one's colour. Their streaks grow and
/// shrink: the next lamp's would otherwise lie on the road from one frame to the next.
/// </summary>
sealed class MirroredLamps
{
    const float FadeSeconds = 0.5f;

    static readonly ShaderId LampsId = "_VantorMirroredLamps", ColourId = "_VantorMirroredColour";

    /// <summary>The place of each, and how far its streak has come.</summary>
    readonly Vector4[] lamps = new Vector4[FakeLightManager.ShaderLightCount];

    public void Step(FakeLightManager lights, bool isCut)
    {
        float step = isCut ? 1f : Math.Min(Time.Frame / FadeSeconds, 1f);
        Span<Vector3> arriving = stackalloc Vector3[lights.SelectedLightCount];
        for (int slot = arriving.Length - 1; slot >= 0; slot--)
        {
            lights.TryGetSelectedLight(slot, out arriving[slot], out _, out Color light, out _);
            if (lights.IsMirrored(slot)) Shader.Globals.Set(ColourId, light);
            else arriving[slot] = new Vector3(float.NaN);
        }
        foreach (ref Vector4 lamp in lamps.AsSpan())
        {
            int selected = arriving.IndexOf(lamp.AsVector3());
            lamp.W = Maths.MoveTowards(lamp.W, selected < 0 ? 0f : 1f, step);
            if (selected >= 0) arriving[selected] = new Vector3(float.NaN);
        }
        foreach (Vector3 place in arriving)
        {
            int free = Array.FindIndex(lamps, static lamp => lamp.W == 0f);
            if (free >= 0 && !float.IsNaN(place.X)) lamps[free] = new Vector4(place, step);
        }
        Shader.Globals.Set(LampsId, lamps);
    }
}
