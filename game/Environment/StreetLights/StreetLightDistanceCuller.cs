/*
 * Hides renderers and lights below its node by their distance from the main camera, with a fade
 * where the material allows it. CacheTargets records the authored state on enabling,
 * CheckDistances decides at intervals what should be seen, and OnFrame moves the fades towards
 * that decision. RestoreTargets puts the authored state back on disabling and before caching
 * again. The entries are the only memory of that state, so they must be made before anything is
 * changed.
 */
namespace Vantor.Environment;

/// <summary>Fades the lamps below its node, and sooner their lights, out of the picture when the camera is far from them.</summary>
public sealed class StreetLightDistanceCuller : Component
{
    const float ShortestFade = 0.1f, ShortestInterval = 0.05f;

    static readonly ShaderId VisualFadeId = "_StreetLightVisibility";

    sealed class RendererEntry(Renderer target)
    {
        public readonly Renderer target = target;
        public readonly bool supportsFade = target.Material?.Has(VisualFadeId) == true;
        /// <summary>
        /// Null means that the block held no value of its own; RestoreTargets then removes the one
        /// set here instead of writing a number.
        /// </summary>
        public readonly float? originalVisibility = target.Block.Has(VisualFadeId) ? target.Block.GetFloat(VisualFadeId) : null;
        public bool visible;
        public float fade;
    }

    sealed class LightEntry(Light target)
    {
        public readonly Light target = target;
        /// <summary>
        /// Fades multiply this value rather than the current intensity, so repeated dimming does
        /// not add up.
        /// </summary>
        public readonly float authoredIntensity = target.intensity;
        public bool targetVisible = true;
        public float fade = 1f;
    }

    // Metres and seconds.
    [Authored] public float visualMaxDistance = 170f, visualFadeDuration = 0.8f;
    [Authored] public float realtimeLightMaxDistance = 120f, realtimeLightFadeDuration = 0.5f;
    [Authored] public float updateInterval = 0.15f, hysteresis = 8f;

    // What was authored as off is never touched, and so has no entry.
    RendererEntry[] renderers = [];
    LightEntry[] lights = [];
    float nextUpdate;

    public void Configure(float visualDistance, float lightDistance, float fadeDuration)
    {
        visualMaxDistance = Math.Max(visualDistance, 30f);
        // Lights never reach farther than the lamps themselves: distances of 20 and 50 become 30
        // and 30.
        realtimeLightMaxDistance = Math.Clamp(lightDistance, 10f, visualMaxDistance);
        realtimeLightFadeDuration = Math.Clamp(fadeDuration, ShortestFade, 2f);
        // Caching anew restores the targets first and starts the lamps' fades from the beginning.
        if (IsRunning) CacheTargets();
    }

    protected override void OnEnable() => CacheTargets();

    protected override void OnDisable() => RestoreTargets();

    protected override void OnFrame()
    {
        // Without a main camera no new decision is made, but fades under way still run to their
        // end.
        if (Camera.Main is { } camera && Time.UnscaledNow >= nextUpdate) CheckDistances(camera.Node.Position);
        foreach (var entry in renderers)
        {
            // Finished fades are skipped. Renderers that cannot fade are switched in
            // CheckDistances instead.
            if (!entry.supportsFade || entry.fade == (entry.visible ? 1f : 0f) || !entry.target.IsAlive()) continue;
            entry.fade = Faded(entry.fade, entry.visible, visualFadeDuration);
            ShowFade(entry);
        }
        foreach (var entry in lights)
        {
            if (!entry.target.IsAlive()) continue;
            entry.fade = Faded(entry.fade, entry.targetVisible, realtimeLightFadeDuration);
            (entry.target.intensity, entry.target.Enabled) = (entry.fade * entry.authoredIntensity, entry.fade > 0f);
        }
    }

    /// <summary>
    /// A full fade takes the given duration in unscaled time, so it also runs while the game is
    /// paused. At 0.8 seconds, a frame of 0.016 moves it by 0.02.
    /// </summary>
    static float Faded(float fade, bool visible, float duration) =>
        Maths.MoveTowards(fade, visible ? 1f : 0f, Time.UnscaledFrame / Math.Max(duration, ShortestFade));

    static void ShowFade(RendererEntry entry)
    {
        entry.target.Block.Set(VisualFadeId, Maths.SmoothStep(entry.fade));
        // Stays on until the fade reaches 0, or the lamp would vanish at the start of fading out.
        entry.target.Enabled = entry.fade > 0f;
    }

    void CheckDistances(Vector3 eye)
    {
        // The gap stops flicker at the limit: with 170 and 8, a hidden lamp appears within 162 m
        // and a shown one goes beyond 178 m.
        bool Within(Vector3 place, float limit, bool wasWithin) =>
            Vector3.Distance(eye, place) <= Math.Max(0f, limit + (wasWithin ? hysteresis : -hysteresis));

        nextUpdate = Time.UnscaledNow + Math.Max(updateInterval, ShortestInterval);
        foreach (var entry in renderers)
        {
            if (!entry.target.IsAlive()) continue;
            entry.visible = Within(entry.target.WorldBounds.Center, visualMaxDistance, entry.visible);
            if (!entry.supportsFade) entry.target.Enabled = entry.visible;
        }
        foreach (var entry in lights)
            if (entry.target.IsAlive())
                entry.targetVisible = Within(entry.target.Node.Position, realtimeLightMaxDistance, entry.targetVisible);
    }

    void CacheTargets()
    {
        // Must come first. Otherwise targets hidden here would be passed over as authored off, and
        // dimmed intensities taken for the authored ones.
        RestoreTargets();
        renderers = [.. Node.FindAllInChildren<Renderer>().Where(renderer => renderer.Enabled)
            .Select(renderer => new RendererEntry(renderer))];
        lights = [.. Node.FindAllInChildren<Light>().Where(light => light.Enabled).Select(light => new LightEntry(light))];
        foreach (var entry in renderers)
        {
            // Those that can fade start hidden at 0 and fade in once found near; the others stay
            // on until the first check.
            entry.visible = !entry.supportsFade;
            if (entry.supportsFade) ShowFade(entry);
        }
        nextUpdate = 0f;
    }

    void RestoreTargets()
    {
        foreach (var entry in renderers.Where(entry => entry.target.IsAlive()))
        {
            // Only targets that were on got an entry, so on is their authored state.
            entry.target.Enabled = true;
            if (entry.originalVisibility is { } visibility) entry.target.Block.Set(VisualFadeId, visibility);
            else entry.target.Block.Remove(VisualFadeId);
        }
        foreach (var entry in lights.Where(entry => entry.target.IsAlive()))
            (entry.target.intensity, entry.target.Enabled) = (entry.authoredIntensity, true);
        (renderers, lights) = ([], []);
    }
}
