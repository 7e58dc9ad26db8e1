namespace Vantor.Environment;

/// <summary>Packed trees and their models.</summary>
public sealed class TreeField(byte[] packed, int count, TreeField.Variant[] variants, float scaleMin, float scaleMax, ushort[] stretches)
    : PackedField(packed, count, scaleMin, scaleMax, stretches)
{
    public const int FlagSilhouette = 1;
    public const float MaxTiltDegrees = 15f;

    public sealed class Part : PlantPart
    {
        /// <summary>The flat normal of a face that each vertex belongs to.</summary>
        public Vector3[] cardNormals = [];

        public override long Bytes => base.Bytes + 12L * cardNormals.Length;
    }

    /// <summary>One model. A painted tree has empty parts: it is only ever its card.</summary>
    public sealed class Variant
    {
        public Part trunk = new(), canopy = new();
        public float height, width;
        public Rect impostorUv;

        /// <summary>With two or more the card carries the tree's yaw.</summary>
        public int impostorViews = 1;

        /// <summary>The card's outline in its unit square; without one it is the whole square.</summary>
        public Vector2[]? hull;
        public int materialSet;
        public bool tinted, rootFade;

        /// <summary>What the card's light data is coloured with. The leaves' alpha is how much the tree sways.</summary>
        public Color32 leafColour = Color32.White, barkColour = Color32.White;
    }

    public record struct Placement
    {
        public Vector3 position;
        public float yawDegrees, scale;
        public int variant;

        /// <summary>Only ever drawn as a card.</summary>
        public bool silhouette;
        public float tiltDegrees, tiltDirectionDegrees, shade;

        /// <summary>From 0 to 1, how close it stands behind the forest's edge.</summary>
        public float hemmed;

        public readonly Quaternion Rotation => Pose(yawDegrees, tiltDegrees, tiltDirectionDegrees);
    }

    public Variant[] Variants => variants;

    public Placement Get(int index)
    {
        var tree = Unpack(index);
        return new Placement
        {
            position = tree.Position,
            yawDegrees = tree.Yaw,
            scale = tree.Scale,
            variant = tree.Variant,
            silhouette = (tree.Own & FlagSilhouette) != 0,
            shade = (tree.Own >> 1) / 127f,
            tiltDegrees = tree.TiltShare * MaxTiltDegrees,
            tiltDirectionDegrees = tree.TiltDirection,
        };
    }
}
