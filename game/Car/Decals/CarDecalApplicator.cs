/*
 * Dresses a car node with stickers and boils a sticker list down to a short hash. Apply is the
 * common path: it refreshes the exhaust holes, then hands body and list to the car's
 * CarDecalRenderer. ApplySaved feeds it from the garage store and adds fabrication, while Replace
 * clears what Apply leaves standing. Fingerprint folds the placements one after another through
 * the Mix overloads, so their order counts.
 */
namespace Vantor.Car.Decals;

/// <summary>Puts stickers on a car wherever one is shown.</summary>
public static class CarDecalApplicator
{
    const uint FirstHash = 2166136261, HashPrime = 16777619, NotANumber = 0x7F800000;

    /// <summary>Without a list the car keeps the stickers that it has. Answers its renderer, if there is anything on it.</summary>
    public static CarDecalRenderer? Apply(Node car, IReadOnlyList<DecalPlacement>? placements)
    {
        // Comes before the early return, so that a car without stickers has its holes refreshed
        // too.
        ExhaustExitHoles.Refresh(car);
        if (placements is not { Count: > 0 } || CarDecalRenderer.Ensure(car) is not { } renderer) return null;
        renderer.AttachBody(BodySculptApplicator.Find(car));
        renderer.SetPlacements(placements);
        return renderer;
    }

    public static CarDecalRenderer? ApplySaved(Node car, CarDefinition definition)
    {
        var renderer = Apply(car, definition == null ? null : GarageCustomizationStore.GetDecals(definition));
        if (definition != null) FabricationApplicator.Apply(car, GarageCustomizationStore.GetFabricationState(definition));
        return renderer;
    }

    /// <summary>For a car that is dressed again: no placements means none.</summary>
    public static void Replace(Node car, IReadOnlyList<DecalPlacement>? placements)
    {
        // Null also comes back when no renderer could be ensured, hence the separate search for
        // one that is already there.
        if (Apply(car, placements) == null) CarDecalRenderer.Find(car)?.Clear();
    }

    /// <summary>Eight digits that differ when the stickers do; "" for none.</summary>
    public static string Fingerprint(IReadOnlyList<DecalPlacement> placements)
    {
        if (placements is not { Count: > 0 }) return "";
        uint hash = FirstHash;
        foreach (var placement in placements)
        {
            // Null entries add nothing: a list of nulls alone gives the starting value,
            // "811c9dc5".
            if (placement != null) Mix(ref hash, placement);
        }
        return hash.ToString("x8");
    }

    /// <summary>
    /// One FNV-1a step, though on 32 bits at a time. The product wraps round at 2^32 by intent.
    /// </summary>
    public static uint Mix(uint hash, uint value) => unchecked((hash ^ value) * HashPrime);

    static void Mix(ref uint hash, DecalPlacement placement)
    {
        // With a direction, the triangle is left out, since its number belongs to one mesh.
        // Normalizing keeps the vector's length out of the hash.
        if (placement.HasDirection) Mix(ref hash, placement.AnchorDirection.Normalized());
        else
        {
            hash = Mix(Mix(hash, (uint)placement.SurfaceIndex), (uint)placement.TriangleIndex);
            Mix(ref hash, placement.Barycentric);
        }
        hash = Mix(Mix(hash, Code(placement.RotationDegrees)), placement.FlipHorizontal ? 1u : 0u);
        // Without a fraction the longer side stands in: 0.3 by 0.2 is hashed as 0.3.
        hash = Mix(hash, Code(placement.SizeFraction > 0 ? placement.SizeFraction : Math.Max(placement.Width, placement.Height)));
        Color tint = placement.Tint;
        foreach (float channel in (ReadOnlySpan<float>)[tint.R, tint.G, tint.B, tint.A]) hash = Mix(hash, Code(channel));
        Mix(ref hash, placement.Text);
        string finish = StickerFinishCatalog.StoredId(placement.Finish);
        if (finish.Length > 0) Mix(ref hash, "#" + finish);
        Mix(ref hash, placement.StickerId);
    }

    static void Mix(ref uint hash, Vector3 vector) => hash = Mix(Mix(Mix(hash, Code(vector.X)), Code(vector.Y)), Code(vector.Z));

    static void Mix(ref uint hash, string? text)
    {
        foreach (char unit in text ?? "") hash = Mix(hash, unit);
    }

    /// <summary>
    /// Zero and minus zero are equal but differ in their bits, and NaN has many bit patterns. Both
    /// cases are brought to one code.
    /// </summary>
    static uint Code(float value) => float.IsNaN(value) ? NotANumber : value == 0 ? 0 : BitConverter.SingleToUInt32Bits(value);
}
