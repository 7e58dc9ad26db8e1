/*
 * Switches, dims and tints the headlights, and answers where they are and what colour they shine.
 * One state is spread over several carriers: the light controller, emitter, glow controller,
 * lights, glow sprites, lens materials and the bounce on the paint. SetHeadlightsOn and
 * SetHeadlightIntensityScale both end up in ApplyBounce, which joins the switch and the scale into
 * one strength. Lights and lens slots are looked up on first use and kept with their authored
 * values, from which later changes are worked out.
 */
using Vantor.Car.Decals;
using Vantor.Car.Effects;
using Vantor.Rendering;
using static Vantor.Car.Look.CarVisualCustomizationApplicator;

namespace Vantor.Car.Look;

public sealed partial class CarVisuals
{
    public const string BodyColorMaterialName = "BodyColor", HeadlightMaterialName = "Front_Lights_Material";

    static readonly ShaderId BounceStrengthId = "_FakeHeadlightBounceStrength";

    /// <summary>A headlight lens that is part of a body mesh.</summary>
    readonly record struct HeadlightSlot(Renderer Renderer, int Index, Material? OriginalMaterial);

    [Authored] public List<Node> headlightObjects = [];
    [Authored] public List<GlowSprite> headlightGlows = [];
    [Authored] public Material headlightsOffMaterial;

    List<HeadlightSlot> headlightSlots;
    List<(Light Light, float AuthoredIntensity)> headlightLights;
    bool headlightsOn = true;
    /// <summary>
    /// The applied scale starts at 1, the authored state, so the paint is left alone until the
    /// strength first departs from it.
    /// </summary>
    float headlightIntensityScale = 1, appliedBounceScale = 1;
    float? authoredBounceStrength;

    public bool HeadlightsOn => headlightsOn;

    /// <summary>
    /// Intensities are recorded once, before SetHeadlightIntensityScale writes any. Scaling starts
    /// from these, so setting 0.5 twice gives half the light and not a quarter.
    /// </summary>
    List<(Light Light, float AuthoredIntensity)> HeadlightLights => headlightLights ??=
        [.. LiveHeadlightObjects.SelectMany(node => node.FindAllInChildren<Light>()).Select(light => (light, light.intensity))];

    /// <summary>
    /// A search that finds nothing is not remembered; the next use searches again.
    /// </summary>
    VantorHeadlightEmitter? HeadlightEmitter => field ??= Node.FindInChildren<VantorHeadlightEmitter>();
    HeadLightGlowController? HeadlightGlow => field ??= Node.FindInChildren<HeadLightGlowController>();
    IEnumerable<Node> LiveHeadlightObjects => headlightObjects.Where(node => node.IsAlive());
    IEnumerable<GlowSprite> LiveHeadlightGlows => headlightGlows.Where(glow => glow.IsAlive());
    /// <summary>
    /// Null when the glow settings do not load, and then lights and glows keep their own colours.
    /// </summary>
    Color? BulbTint => HeadLightGlowSettings.Load() == null ? null : CarLightController.ResolveHeadlightTint(LightController?.Profile);

    /// <summary>Switching on does not show the glows again: <see cref="SetHeadlightGlowsVisible"/> does.</summary>
    public void SetHeadlightsOn(bool on)
    {
        // Must be set before ApplyBounce, which reads it to choose between the scale and 0.
        headlightsOn = on;
        LightController?.SetHeadlights(on);
        HeadlightEmitter?.SetLogicalEnabled(on);
        HeadlightGlow?.SetLightsOn(on);
        ApplyHeadlightTint();
        ApplyBounce();
        foreach (var node in LiveHeadlightObjects) node.Active = on;
        if (!on) SetHeadlightGlowsVisible(false);
        if (headlightsOffMaterial == null) return;

        // The search runs before the first swap, while the lit lens is still in its slot. A search
        // after switching off would not find the lens by name.
        foreach (var (renderer, index, lens) in headlightSlots ??= FindHeadlightSlots())
        {
            // The renderer may have died or been given a shorter material array since the search.
            if (renderer.IsAlive() && index < renderer.Materials.Length) renderer.Materials[index] = on ? lens : headlightsOffMaterial;
        }
    }

    public void SetHeadlightGlowsVisible(bool visible)
    {
        foreach (var glow in LiveHeadlightGlows) glow.Renderer?.Enabled = visible;
    }

    public void SetHeadlightIntensityScale(float scale)
    {
        headlightIntensityScale = Math.Max(scale, 0);
        LightController?.SetHeadlightIntensityScale(headlightIntensityScale);
        foreach (var (light, authored) in HeadlightLights) light.intensity = authored * headlightIntensityScale;
        HeadlightGlow?.SetIntensityScale(headlightIntensityScale);
        ApplyBounce();
    }

    public bool TryGetHeadlightColor(out Color color)
    {
        // The bulb tint wins, then the average colour of the lights, then that of the glows. The
        // average is made opaque, and with no source at all the result is false.
        if (BulbTint is { } tint)
        {
            color = tint;
            return true;
        }
        Color[] colors = [.. HeadlightLights.Count > 0
            ? HeadlightLights.Select(lamp => lamp.Light.color)
            : LiveHeadlightGlows.Select(glow => glow.Color)];
        color = colors.Length > 0 ? (colors.Aggregate((sum, next) => sum + next) / colors.Length).WithAlpha(1) : default;
        return colors.Length > 0;
    }

    /// <summary>The place in the world between the two headlights.</summary>
    public bool TryGetHeadlightMidpoint(out Vector3 midpoint)
    {
        // A single live entry is taken as the parent of the lamps, so its children are used.
        // Otherwise the entries are the lamps themselves. The first two live ones decide the
        // midpoint, and fewer than two give false.
        ReadOnlySpan<Node> lamps = headlightObjects is [var pair] && pair.IsAlive()
            ? pair.Children
            : System.Runtime.InteropServices.CollectionsMarshal.AsSpan(headlightObjects);
        Node? first = null;
        foreach (var lamp in lamps)
        {
            if (!lamp.IsAlive()) continue;
            if (first != null)
            {
                midpoint = (first.Position + lamp.Position) / 2;
                return true;
            }
            first = lamp;
        }
        midpoint = Vector3.Zero;
        return false;
    }

    public bool IsPartOfHeadlights(Node node) => node != null && LiveHeadlightObjects.Any(node.IsWithin);

    void ApplyHeadlightTint()
    {
        if (BulbTint is not { } tint) return;
        foreach (var (light, _) in HeadlightLights) light.color = tint;
        // Alpha carries the glow's strength, so the tint replaces only the colour.
        foreach (var glow in LiveHeadlightGlows) glow.Color = tint.WithAlpha(glow.Alpha);
    }

    /// <summary>The light that the road throws back on to the nose.</summary>
    void ApplyBounce()
    {
        float scale = headlightsOn ? headlightIntensityScale : 0;
        // The walk over all renderers is worth doing only when the strength has changed.
        if (Maths.Approximately(scale, appliedBounceScale)) return;
        appliedBounceScale = scale;
        foreach (var renderer in Node.FindAllInChildren<Renderer>())
        {
            for (int slot = 0; slot < renderer.Materials.Length; slot++)
            {
                if (!IsBodyColorMaterial(renderer.Materials[slot]) || !renderer.Materials[slot]!.Has(BounceStrengthId)) continue;
                var paint = PaintInstanceOwner.Own(Node, renderer, slot).Properties;
                // Read once, before the first write, and shared by all paint slots. Read later, it
                // would already be scaled: 0.4 at scale 0.5 becomes 0.2, and must return to 0.4 at
                // scale 1.
                authoredBounceStrength ??= paint.GetFloat(BounceStrengthId);
                paint.Set(BounceStrengthId, scale * authoredBounceStrength.Value);
            }
        }
        CarDecalRenderer.Find(Node)?.RefreshLighting();
    }

    List<HeadlightSlot> FindHeadlightSlots()
    {
        // The added space makes the name end at a word: "Front_Lights_Material" and
        // "Front_Lights_Material (Instance)" match, "Front_Lights_Material2" does not.
        static bool IsLens(Material? material) =>
            material != null && (material.Name + " ").StartsWith(HeadlightMaterialName + " ", StringComparison.Ordinal);

        var slots = new List<HeadlightSlot>();
        // Only renderers that also carry body paint count, which leaves out separate lamp meshes.
        // If several slots match, the last is taken.
        foreach (var renderer in Node.FindAllInChildren<Renderer>().Where(renderer => renderer.Materials.Any(IsBodyColorMaterial)))
        {
            int index = Array.FindLastIndex(renderer.Materials, IsLens);
            if (index >= 0) slots.Add(new HeadlightSlot(renderer, index, renderer.Materials[index]));
        }
        return slots;
    }
}
