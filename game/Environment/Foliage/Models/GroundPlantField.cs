namespace Vantor.Environment;

/// <summary>Packed ground plants and their models.</summary>
public sealed class GroundPlantField(
    byte[] packed, int count, GroundPlantField.Variant[] variants, float scaleMin, float scaleMax, ushort[] stretches, byte[] shades)
    : PackedField(packed, count, scaleMin, scaleMax, stretches)
{
    public const float MaxTiltDegrees = 40f;

    public sealed class Part : PlantPart;

    public sealed class Variant
    {
        public Part part = new();
        public int materialSet;
        public float radius, height;

        /// <summary>The far window draws the model itself; otherwise it draws the far part, if there is one.</summary>
        public bool farTier;
        public Part? farPart;
    }

    public record struct Placement
    {
        public Vector3 position;
        public float yawDegrees, scale;
        public int variant, tintSeed;
        public float tiltDegrees, tiltDirectionDegrees, shade;

        public readonly Quaternion Rotation => Pose(yawDegrees, tiltDegrees, tiltDirectionDegrees);
    }

    public Variant[] Variants => variants;

    public Placement Get(int index)
    {
        var plant = Unpack(index);
        return new Placement
        {
            position = plant.Position,
            yawDegrees = plant.Yaw,
            scale = plant.Scale,
            variant = plant.Variant,
            tintSeed = plant.Own,
            shade = index < shades?.Length ? shades[index] / 255f : 0f,
            tiltDegrees = plant.TiltShare * MaxTiltDegrees,
            tiltDirectionDegrees = plant.TiltDirection,
        };
    }
}
