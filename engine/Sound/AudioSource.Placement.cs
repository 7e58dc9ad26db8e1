namespace Vantor.Engine;

// Where a source is heard, and what the mixer is told of it once a frame.
public sealed partial class AudioSource
{
    const float WidestSpatialPan = 0.7f;

    [Authored] bool spatial;
    [Authored] float maxDistance = 500f;
    [Authored] Curve? rolloff;

    /// <summary>Heard from its place, with <see cref="Rolloff"/> and a pan, rather than flat.</summary>
    public bool Spatial { get => spatial; set => spatial = value; }

    public float MaxDistance { get => maxDistance; set => maxDistance = value; }

    /// <summary>The gain by distance as a share of <see cref="MaxDistance"/>; without a curve it falls in a straight line.</summary>
    public Curve? Rolloff { get => rolloff; set => rolloff = value; }

    /// <summary>Nearer than this a place is drawn towards the middle, so that what passes close by does not leap from side to side.</summary>
    public float PanMetres { get; set; } = 7f;

    /// <summary>False once there is nothing left to tell.</summary>
    internal bool Publish()
    {
        if (!IsRunning || !IsBusy) return false;
        if (Group?.Mixer is { } mixer) AudioSystem.Use(mixer);
        (float gain, float side) = Placement();
        gain *= mute ? 0f : volume;
        side = Maths.ClampSigned(side + pan);
        voice.LeftGain = gain * MathF.Cos(Math.Max(side, 0f) * Maths.Pi / 2f);
        voice.RightGain = gain * MathF.Cos(Math.Min(side, 0f) * Maths.Pi / 2f);
        voice.Pitch = pitch;
        voice.Loop = loop;
        voice.Paused = paused;
        voice.Priority = priority;
        (voice.IgnoresGlobalPause, voice.Group) = (ignoreListenerPause, Group);
        if (!HasSameFilters()) voice.Filters = [.. Node.Components.ToArray().Where(static other => other.IsRunning).OfType<IAudioFilter>()];
        return true;
    }

    (float Gain, float Pan) Placement()
    {
        if (!spatial || AudioListener.Current is not { } listener) return (1f, 0f);
        Vector3 offset = listener.Node.DirectionToLocal(Node.Position - listener.Node.Position);
        float distance = offset.Length(), share = Math.Min(distance / maxDistance, 1f);
        if (!float.IsFinite(distance)) return (0f, 0f);
        return (Maths.Clamp01(rolloff?.Evaluate(share) ?? 1f - share), WidestSpatialPan * offset.X / Math.Max(distance, PanMetres));
    }

    bool HasSameFilters()
    {
        IAudioFilter[] known = voice.Filters;
        int count = 0;
        foreach (Component component in Node.Components)
            if (component is IAudioFilter filter && component.IsRunning && (count == known.Length || known[count++] != filter))
                return false;
        return count == known.Length;
    }
}
