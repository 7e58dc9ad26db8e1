namespace Vantor.BodySculpt;

/// <summary>How many controls may pull at one vertex.</summary>
public enum InfluenceCount { Two = 2, Four = 4 }

/// <summary>
/// The controls by which one car body can be reshaped, what holds them together, and what follows them. All places are in rig space:
/// the body's own, in which x = 0 is the plane of symmetry.
/// </summary>
public sealed class RigAsset : Asset
{
    public const int Capacity = 64;

    const float UnitTolerance = .01f;

    /// <summary>The rig's identity. A shape that was made on another rig is refused.</summary>
    public int revision = 1;
    public uint signature0, signature1, signature2, signature3;

    public InfluenceCount influences = InfluenceCount.Two;
    public Control[] controls = [];
    public Neighbor[] neighbors = [];
    public PartRig[] parts = [];
    public Attachment[] attachments = [];

    [NonSerialized] DecalBindingAsset[] bindings;

    /// <summary>Null for a version of the car that the rig was not made for.</summary>
    public DecalBindingAsset? BindingsOf(int version) => (bindings ??= FindBindings()).ElementAtOrDefault(version);

    public uint Signature(int word) => word switch { 0 => signature0, 1 => signature1, 2 => signature2, _ => signature3 };

    public bool IsValid(out string error)
    {
        error = FindFault();
        return error == "";
    }

    static bool IsUnit(Vector3 vector) => vector.IsFinite() && Math.Abs(vector.LengthSquared() - 1) <= UnitTolerance;

    static bool IsFrame(in Control control) =>
        IsUnit(control.tangent) && IsUnit(control.normal) && IsUnit(control.across)
        && Math.Abs(Vector3.Dot(control.tangent, control.normal)) <= UnitTolerance
        && Math.Abs(Vector3.Dot(control.normal, control.across)) <= UnitTolerance
        && Math.Abs(Vector3.Dot(control.across, control.tangent)) <= UnitTolerance;

    static bool IsSize(Vector3 size) => size.IsFinite() && Vector3.GreaterThanAll(size, Vector3.Zero);

    DecalBindingAsset[] FindBindings() => [.. Enumerable.Range(0, parts.Max(part => part.versions.Length))
        .Select(version => new DecalBindingAsset { rig = this, parts = [.. parts.Select(part => part.versions.ElementAtOrDefault(version))!] })];

    string FindFault()
    {
        if (controls is not { Length: > 0 and <= Capacity }) return "Rig needs 1..64 controls.";
        if (influences is not (InfluenceCount.Two or InfluenceCount.Four)) return "Invalid influence format.";
        if (neighbors == null || parts == null) return "Null rig arrays.";
        for (int i = 0; i < controls.Length; i++)
        {
            ref readonly Control control = ref controls[i];
            if (!control.position.IsFinite() || !IsFrame(control)
                || !IsSize(control.negativeRadius) || !IsSize(control.positiveRadius) || !IsSize(control.quantizationExtent)
                || control.mirror < -1 || control.mirror >= controls.Length || control.part < 0 || control.part >= parts.Length)
                return "Invalid control at index " + i;
            if (control.mirror >= 0 && controls[control.mirror].mirror != i) return "Mirror mapping must be reciprocal.";
        }
        return Array.TrueForAll(neighbors, IsPair) ? "" : "Invalid neighbor index.";
    }

    bool IsPair(Neighbor pair) =>
        pair.a >= 0 && pair.a < controls.Length && pair.b >= 0 && pair.b < controls.Length && pair.a != pair.b
        && IsUnit(pair.restDirection) && pair.minProjection >= 0 && pair.maxLength > 0 && pair.maxRelativeOffset > 0
        && float.IsFinite(pair.minProjection + pair.maxLength + pair.maxRelativeOffset);
}
