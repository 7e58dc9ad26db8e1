using Vantor.Car.Effects;
using Vantor.Environment;

namespace Vantor.Rendering;

/// <summary>
/// Keeps every fake light of the scene, and a few times a second gives the shaders the five that matter most to the player.
/// </summary>
public sealed class FakeLightManager : Component
{
    public readonly record struct StaticLight(Vector3 Position, Color Color, float Range, float Strength);

    /// <param name="Radiance">Linear and times the strength; its alpha is the influence, the largest of the three channels.</param>
    /// <param name="Lit">How far it has come on.</param>
    readonly record struct CachedLight(Vector3 Position, float InvRangeSq, Color Radiance, float Lit, uint RenderingLayerMask)
    {
        public float SelectionScoreScale => InvRangeSq / Math.Max(Radiance.A, 0.0001f);
    }

    public const int ShaderLightCount = 5;
    public const float GlobalLightingMultiplier = 3f;

    const uint WorldLayer = 1;

    static readonly ShaderId PosRangeId = "_FakeLightPosRange", ColorStrengthId = "_FakeLightColorStrength";
    static readonly ShaderId LayerMaskId = "_FakeLightRenderingLayerMask", StrengthId = "_FakeLightStrength";
    static readonly ShaderId MinimumFacingId = "_FakeLightMinimumFacing";
    static readonly ShaderId SpecularColorId = "_FakeSpecularColor", SpecularStrengthId = "_FakeSpecularStrength";

    static readonly ShaderId LooseLightId = "_VantorLooseLight", PointLightsKeyword = "VANTOR_POINT_LIGHTS";

    static StaticLight[] levelLights = [];
    static IReadOnlySet<Vector3>? hiddenPlaces;
    static object? levelLightsOwner;

    /// <summary>The centre and the axes of the search; without it, the watched car.</summary>
    [Authored(Optional = true)] public Node searchTransform;

    [Authored] float updateInterval = 0.1f;
    [Authored] float forwardSearchDistance = 200f, backwardSearchDistance = 50f, sideSearchDistance = 50f, verticalSearchDistance = 40f;
    [Authored] float forwardSelectionBias = 0.9f, selectionHysteresis = 0.08f;
    [Authored] float lightingStrength = 1f, minimumFacing = 0.25f;
    [Authored] bool fakeSpecularEnabled = true;
    [Authored] float fakeSpecularStrength = 0.4f;
    [Authored] Color fakeSpecularColor = Color.White;

    readonly int[] selected = new int[ShaderLightCount];
    readonly MirroredLamps mirrored = new();
    CachedLight[] cached = [];
    float nextSelectionTime;
    JumpWatch jump, viewJump;

    /// <summary>How many lights at the head of the cache are not the level's, whose light is baked into its pools.</summary>
    int looseCount;

    public static FakeLightManager? Active { get; private set; }

    /// <summary>Called in the frames before the first light that the level does not hold.</summary>
    public static void ExpectLooseLight() => Graphics.Expect(PointLightsKeyword);

    public int CachedLightCount => cached.Length;
    public int SelectedLightCount { get; private set; }
    public float PublishedStrength => SelectedLightCount > 0 ? lightingStrength * GlobalLightingMultiplier : 0f;

    protected override int Order => HookOrder.AfterCameras;

    /// <param name="hidden">The places of those that cannot be seen now; it may change at any time.</param>
    public static void SetLevelLights(object? owner, StaticLight[]? lights, IReadOnlySet<Vector3>? hidden = null)
    {
        (levelLightsOwner, levelLights, hiddenPlaces) = (owner, lights ?? [], hidden);
        Active?.RebuildCache();
    }

    /// <summary>Takes the level's lights away, unless someone else has set theirs since.</summary>
    public static void ClearLevelLights(object owner)
    {
        if (owner == levelLightsOwner) SetLevelLights(null, null);
    }

    public void RebuildCache()
    {
        var points = Scenes.FindAll<FakeLightPoint>()
            .Select(point =>
                Pack(new StaticLight(point.Node.Position, point.Color, point.Range, point.Strength), point.RenderingLayerMask));

        // A building's lantern is both a point in the scene and one of its level's lights; it must not take two slots.
        CachedLight[] baked = [.. levelLights.Select(light => Pack(light, FakeLightPoint.AllLayers))], loose = [.. points.Except(baked)];
        (cached, looseCount) = ([.. loose, .. baked], loose.Length);
        SelectedLightCount = 0;
        nextSelectionTime = float.NegativeInfinity;
    }

    /// <summary>A selected light, the best in slot 0. The radiance is linear, with its largest channel in alpha.</summary>
    public bool TryGetSelectedLight(int slot, out Vector3 position, out float invRangeSq, out Color radiance, out uint layerMask)
    {
        bool isSelected = slot >= 0 && slot < SelectedLightCount;
        (position, invRangeSq, radiance, _, layerMask) = isSelected ? cached[selected[slot]] : default;
        return isSelected;
    }

    /// <summary>A wet road mirrors the level's lamps, but none that a hill or a house hides.</summary>
    public bool IsMirrored(int slot) => !IsLoose(slot) && hiddenPlaces?.Contains(cached[selected[slot]].Position) != true;

    /// <summary>One that belongs to no lamp of the level.</summary>
    bool IsLoose(int slot) => selected[slot] < looseCount;

    protected override void OnEnable()
    {
        if (Active.IsAlive() && Active != this)
            Log.Warning("[FakeLightManager] Multiple enabled managers publish the same global shader slots.");
        Active = this;
        RebuildCache();
        PublishSettings();
    }

    protected override void OnDisable()
    {
        if (Active != this) return;
        (Active, SelectedLightCount) = (null, 0);
        PublishSettings();
    }

    protected override void OnLateFrame()
    {
        // Where no car is driven, as in a picture of the road, the lamps still matter to whoever looks.
        var basis = searchTransform.OrNull() ?? WatchedCar.Node ?? Camera.Main?.Node;
        bool isCut = basis != null && jump.HasJumped(basis.Position);
        if (Camera.Main is { } view) isCut |= viewJump.HasJumped(view.Node.Position);
        if (isCut || Time.UnscaledNow >= nextSelectionTime) Select(basis);
        mirrored.Step(this, isCut);
    }

    void Select(Node? basis)
    {
        nextSelectionTime = Time.UnscaledNow + Math.Max(0.02f, updateInterval);
        SelectedLightCount = basis == null ? 0 : SelectAround(basis);
        if (SelectedLightCount > 0) PublishLights();
        PublishSettings();
    }

    static CachedLight Pack(StaticLight light, uint layerMask)
    {
        var radiance = light.Color.ToLinear().Rgb * (light.Color.A * Math.Max(light.Strength, 0f));
        float range = Math.Max(light.Range, 0.1f);
        return new CachedLight(light.Position, 1f / (range * range), new Color(radiance, radiance.Largest), light.Color.A, layerMask);
    }

    int SelectAround(Node basis)
    {
        Span<int> before = stackalloc int[SelectedLightCount];
        selected.AsSpan(0, SelectedLightCount).CopyTo(before);
        Span<float> scores = stackalloc float[ShaderLightCount];
        scores.Fill(float.PositiveInfinity);
        var (origin, toBasis) = (basis.Position, basis.Rotation.Inverted());
        int count = 0;
        for (int light = 0; light < cached.Length; light++)
        {
            float score = Score(cached[light], toBasis * (cached[light].Position - origin));
            if (before.Contains(light)) score *= 1f - selectionHysteresis;
            if (!(score < scores[^1])) continue;

            int slot = ShaderLightCount - 1;
            for (; slot > 0 && scores[slot - 1] > score; slot--) (scores[slot], selected[slot]) = (scores[slot - 1], selected[slot - 1]);
            (scores[slot], selected[slot]) = (score, light);
            count = Math.Min(count + 1, ShaderLightCount);
        }
        return count;
    }

    /// <summary>Lower is better; infinite for a light that is dark or outside the search box.</summary>
    float Score(in CachedLight light, Vector3 local)
    {
        bool inReach = local.Z <= forwardSearchDistance && local.Z >= -backwardSearchDistance
            && Math.Abs(local.X) <= sideSearchDistance && Math.Abs(local.Y) <= verticalSearchDistance;
        if (!inReach || light.Radiance.A <= 0f) return float.PositiveInfinity;
        return light.SelectionScoreScale * local.LengthSquared() * (local.Z > 0f ? forwardSelectionBias : 1f);
    }

    // No count is published: the slots that are left over repeat the last light.
    void PublishLights()
    {
        Span<Vector4> places = stackalloc Vector4[ShaderLightCount], colours = stackalloc Vector4[ShaderLightCount];
        Span<Vector4> masks = stackalloc Vector4[ShaderLightCount];
        for (int slot = 0; slot < ShaderLightCount; slot++)
        {
            var light = cached[selected[Math.Min(slot, SelectedLightCount - 1)]];
            places[slot] = new Vector4(light.Position, light.InvRangeSq);
            colours[slot] = light.Radiance;
            masks[slot] = new Vector4(light.RenderingLayerMask);
        }
        Shader.Globals.Set(PosRangeId, places);
        Shader.Globals.Set(ColorStrengthId, colours);
        Shader.Globals.Set(LayerMaskId, masks);
        if (BestLoose() is not { } best) return;

        // Its flat pools would spread over the road as it comes on. So they are those of the whole light, and fade in.
        CachedLight loose = cached[selected[best]];
        float shown = loose.Lit * (loose.RenderingLayerMask & WorldLayer);
        Shader.Globals.Set(LooseLightId, [places[best], new Vector4(loose.Radiance.Rgb / loose.Lit, shown)]);
    }

    // The shaders work out only one: each costs every pixel of the road, and no two ever shine at once.
    int? BestLoose()
    {
        for (int slot = 0; slot < SelectedLightCount; slot++)
            if (IsLoose(slot)) return slot;
        return null;
    }

    void PublishSettings()
    {
        Shader.SetGlobalKeyword(PointLightsKeyword, BestLoose() != null);
        Shader.Globals.Set(MinimumFacingId, minimumFacing);
        Shader.Globals.Set(StrengthId, PublishedStrength);
        Shader.Globals.Set(SpecularColorId, fakeSpecularColor.ToLinear());
        Shader.Globals.Set(SpecularStrengthId, SelectedLightCount > 0 && fakeSpecularEnabled ? fakeSpecularStrength : 0f);
    }
}
