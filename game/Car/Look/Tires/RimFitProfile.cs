using static Vantor.Car.Look.TireMath;

namespace Vantor.Car.Look;

/// <summary>What a tyre must know of one rim model: the size that it stands for, and where its seat lies in the mesh.</summary>
public sealed class RimFitProfile : Asset
{
    public enum AxleAxis { X, Y, Z }

    public AxleAxis MeshAxle;
    public float ReferenceRimDiameterInches = 17, ReferenceRimWidthInches = 8;
    public float MeasuredOpeningDiameterLocal = 0.4318f, MeasuredBeadWidthLocal = 0.2032f;
    public Vector3 TireCenterLocal;
    public float MetersPerMeshUnit = 1;

    public bool IsValid => InRange(ReferenceRimDiameterInches, 8, 30) && InRange(ReferenceRimWidthInches, 2, 18)
        && InRange(MetersPerMeshUnit, 1e-5f, 1000)
        && InRange(MeasuredOpeningDiameterLocal, 1e-5f, 1e5f) && InRange(MeasuredBeadWidthLocal, 1e-5f, 1e5f);

    public Quaternion TireRotation => Turn.FromTo(Vector3.Right, Axle);
    public Vector3 ReferenceScale => new(MetersPerMeshUnit);

    Vector3 Axle => MeshAxle switch { AxleAxis.Y => Vector3.Up, AxleAxis.Z => Vector3.Forward, _ => Vector3.Right };

    public Vector3 RimScaleFor(TireSpec spec) => Axle * WidthScale(spec) + (Vector3.One - Axle) * DiameterScale(spec);

    public Vector3 TireCenterFor(TireSpec spec) => TireCenterLocal * RimScaleFor(spec);

    /// <summary>The same tyre, made to the seat of this rim at that size.</summary>
    public TireSpec Calibrate(TireSpec nominal) => nominal with
    {
        OpeningDiameterOverrideMm = MeasuredOpeningDiameterLocal * DiameterScale(nominal) * 1000,
        BeadWidthOverrideMm = MeasuredBeadWidthLocal * WidthScale(nominal) * 1000,
    };

    float DiameterScale(TireSpec spec) => MetersPerMeshUnit * spec.RimDiameterInches / ReferenceRimDiameterInches;

    float WidthScale(TireSpec spec) => MetersPerMeshUnit * spec.RimWidthInches / ReferenceRimWidthInches;
}
