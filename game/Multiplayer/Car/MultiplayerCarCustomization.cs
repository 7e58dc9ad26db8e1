/*
 * Carries a car's look, parts and muffler from one player to another. The sender calls Capture,
 * which reads the garage, then Serialize, which drops the bulkiest fields if the JSON is too
 * large; the receiver calls TryDeserialize. All three run Sanitize, so the bounds hold at both
 * ends. SharedTexts pairs the public string fields here with fields of the same name in
 * GhostMetadata, so a new one must exist there too, FabricationState excepted, or the type fails
 * to initialize.
 */
using System.Text;
using Vantor.Replay;

namespace Vantor.Multiplayer;

/// <summary>
/// All that the other player's device needs to dress a car like the sender's. It travels as JSON, and whatever comes in is bounded
/// before anything is made of it. Paint elements and the plate stay at home.
/// </summary>
public sealed partial class MultiplayerCarCustomization
{
    /// <summary>
    /// The size is counted in UTF-8 bytes, not characters, when sending and when receiving.
    /// </summary>
    public const int MaximumSerializedBytes = 49_152, MaximumNetworkDecals = 64;
    /// <summary>
    /// A body state at its limit takes 32,768 of the 49,152 bytes even in plain ASCII, so these
    /// limits do not replace the size check in Serialize.
    /// </summary>
    const int LongestId = 64, LongestDecalText = 64, LongestBodyState = 32_768, MostUpgrades = 128;
    const float LargestDecal = 5f, LargestDecalShare = 1.2f;

    public string? CarId, WheelId, ExhaustId, SpoilerId, PaintPresetId, PaintColorId, PaintShiftColorId, RimFinishId, RimColorId;
    public StanceSettings Stance;
    public TireSettings Tires;
    public VehicleWearSettings Wear;
    public string? UnderglowPresetId, UnderglowColorId;
    public string? FrontLightWeaveAnimationId, FrontLightWeaveColorId, RearLightWeaveAnimationId, RearLightWeaveColorId;
    public string? RimLipColorId, RimLipFinishId;
    public string? FrontHangerId, FrontHangerRingColorId, FrontHangerStrapColorId;
    public string? RearHangerId, RearHangerRingColorId, RearHangerStrapColorId;
    public int Muffler;
    public List<string> UpgradeIds = [];
    public List<DecalPlacement> Decals = [];
    public string? BodyState;

    /// <summary>The parts that the player has put on the body.</summary>
    public string? FabricationState;

    /// <summary>A car as it stands in the player's garage.</summary>
    public static MultiplayerCarCustomization Capture(CarDefinition car)
    {
        var payload = new MultiplayerCarCustomization();
        // Without a car the payload has no CarId, and TryDeserialize refuses such a payload at the
        // other end.
        if (car == null) return payload;
        GhostMetadata build = GhostRecorder.CaptureMetadataFor(car);
        // Copies the texts by reflection, CarId and BodyState among them; what a ghost's build
        // does not supply is set one by one below.
        foreach (var (ours, theirs) in SharedTexts) ours.SetValue(payload, theirs.GetValue(build));
        (payload.Stance, payload.Tires) = (build.Stance, build.Tires);
        payload.Wear = SelectionState.GetVisualCustomization(car).Wear;
        payload.Muffler = (int)SelectionState.GetSelectedMuffler(car);
        payload.UpgradeIds = [.. CarPerformanceStore.GetInstalled(car).Where(part => part != null).Select(part => part.Id)];
        payload.Decals = GarageCustomizationStore.GetDecals(car);
        payload.FabricationState = GarageCustomizationStore.GetFabricationState(car);
        payload.Sanitize();
        return payload;
    }

    public static bool TryDeserialize(string? json, [NotNullWhen(true)] out MultiplayerCarCustomization? payload)
    {
        payload = null;
        // The size is checked before parsing, so an oversized message costs no more than a byte
        // count.
        if (string.IsNullOrWhiteSpace(json) || Encoding.UTF8.GetByteCount(json) > MaximumSerializedBytes) return false;
        if (!StoredText.TryReadJson(json, out payload)) return false;
        // Must run before the CarId test: an id of more than 64 characters is emptied here and the
        // payload is then refused.
        payload!.Sanitize();
        return !string.IsNullOrWhiteSpace(payload.CarId);
    }

    /// <summary>Leaves out the body's stickers, then its shape, until the rest fits.</summary>
    public string Serialize()
    {
        // Serialize changes this payload itself: decals or body shape left out of the JSON are
        // gone from the object as well.
        Sanitize();
        string json = StoredText.ToJson(this);
        if (Fits(json)) return json;
        Decals.Clear();
        Log.Warning("[Multiplayer] The selected decal livery was too large to synchronize; "
            + "the rest of the car customization will still be shown.");
        json = StoredText.ToJson(this);
        if (Fits(json)) return json;
        BodyState = FabricationState = "";
        return StoredText.ToJson(this);
    }

    /// <summary>Makes every number, text and list safe to use.</summary>
    public void Sanitize()
    {
        foreach (var (ours, _) in SharedTexts)
        {
            string text = (string?)ours.GetValue(this) ?? "";
            int longest = ours.Name == nameof(BodyState) ? LongestBodyState : LongestId;
            // A text that is too long is emptied, not cut, because a shortened id could name
            // something else or nothing. 64 characters stay, 65 become an empty text.
            ours.SetValue(this, text.Length <= longest ? text : "");
        }
        // The pattern does not match null either, so null also becomes empty. SharedTexts leaves
        // this field out, hence its own check.
        if (FabricationState is not { Length: <= Vantor.Car.FabricationState.LongestText }) FabricationState = "";
        SanitizeStance();
        (Tires, Wear) = (Tires.Resolved(), Wear.Sanitized());
        // The limit comes before the filters, so blank and repeated ids among the first 128 use up
        // places.
        UpgradeIds =
            [.. (UpgradeIds ?? []).Take(MostUpgrades).Where(id => !string.IsNullOrWhiteSpace(id)).Distinct(StringComparer.OrdinalIgnoreCase)];
        // Filtering comes before BoundDecal, which relies on placements that are not null and have
        // sizes that are numbers.
        Decals = [.. (Decals ?? []).Take(MaximumNetworkDecals).Where(decal => !InvalidDecal(decal))];
        Decals.ForEach(BoundDecal);
    }

    static bool Fits(string json) => Encoding.UTF8.GetByteCount(json) <= MaximumSerializedBytes;

    /// <summary>
    /// One NaN or infinity makes the whole sum non-finite, so a single test covers both vectors and
    /// the rotation. The size test is negated because a comparison with NaN is false; an infinite
    /// width passes here and is capped in BoundDecal.
    /// </summary>
    static bool InvalidDecal(DecalPlacement decal) => decal == null || ContentRegistry.GetStickerById(decal.StickerId) == null
        || decal.SurfaceIndex < 0 || decal.TriangleIndex < 0
        || !float.IsFinite(decal.Barycentric.LengthSquared() + decal.AnchorDirection.LengthSquared() + decal.RotationDegrees)
        || !(MathF.Min(decal.Width, decal.Height) > 0f);

    static void BoundDecal(DecalPlacement decal)
    {
        (decal.Width, decal.Height) = (MathF.Min(decal.Width, LargestDecal), MathF.Min(decal.Height, LargestDecal));
        decal.SizeFraction = Maths.Clamp(decal.SizeFraction.OrIfNotFinite(0f), 0f, LargestDecalShare);
        decal.RotationDegrees = Maths.Repeat(decal.RotationDegrees, 360f);
        decal.Tint = new Color(Share(decal.Tint.R), Share(decal.Tint.G), Share(decal.Tint.B), Share(decal.Tint.A));
        if (decal.Text?.Length > LongestDecalText) decal.Text = "";
        if (decal.Finish?.Length > LongestId) decal.Finish = "";
    }

    /// <summary>
    /// A colour channel that is not finite counts as full, so damaged alpha leaves the decal
    /// opaque.
    /// </summary>
    static float Share(float value) => Maths.Clamp01(value.OrIfNotFinite(1f));

    void SanitizeStance()
    {
        StanceSettings stance = Stance;
        (stance.FrontCamber, stance.RearCamber) = (StanceTuning.ClampCamber(stance.FrontCamber), StanceTuning.ClampCamber(stance.RearCamber));
        (stance.FrontOffset, stance.RearOffset) = (StanceTuning.ClampOffset(stance.FrontOffset), StanceTuning.ClampOffset(stance.RearOffset));
        // LargestDecal serves as the second argument here too, so changing the decal limit also
        // changes how the body drop is clamped.
        stance.FrontBodyDrop = StanceTuning.ClampBodyDrop(MathF.Max(0f, stance.FrontBodyDrop), LargestDecal);
        stance.RearBodyDrop = StanceTuning.ClampBodyDrop(MathF.Max(0f, stance.RearBodyDrop), LargestDecal);
        (stance.FrontWheelScale, stance.RearWheelScale) = (stance.FrontWheelScale.OrIfNotFinite(0f), stance.RearWheelScale.OrIfNotFinite(0f));
        (stance.FrontWheelWidth, stance.RearWheelWidth) = (stance.FrontWheelWidth.OrIfNotFinite(0f), stance.RearWheelWidth.OrIfNotFinite(0f));
        // Scales and widths are made finite before this step, and the scales are clamped after it,
        // so that whatever it returns still ends within range.
        stance = stance.Normalized();
        stance.FrontWheelScale = StanceTuning.ClampWheelScale(stance.FrontWheelScale);
        stance.RearWheelScale = StanceTuning.ClampWheelScale(stance.RearWheelScale);
        Stance = stance;
    }
}
