namespace Vantor.Car;

public enum FabricationFinish : byte { BodyPaint, Gloss, Matte, Metal, Chrome }

/// <summary>When the lenses of a part shine.</summary>
public enum FabricationLightChannel : byte { Off, Always, Headlights, Brake }

/// <summary>One fabricated part on a car.</summary>
public struct FabricationObject
{
    public const byte FlagMirrored = 1;

    /// <summary>The numeric id of its catalogue part.</summary>
    public ushort Part;

    /// <summary>The anchor surface, a triangle of it, and the shares of that triangle's first two corners.</summary>
    public byte Surface;
    public int Triangle;
    public Vector2 Bary;

    /// <summary>Metres off the surface.</summary>
    public float Lift;

    /// <summary>Degrees about the surface's normal, then about its own x, then about its own y.</summary>
    public float Yaw, Tilt, Roll;

    /// <summary>Only counts for authored parts.</summary>
    public float Scale;

    /// <summary>Of a shape: width, length and height in metres, and something more from 0 to 1.</summary>
    public Vector4 Shape;

    public FabricationFinish Finish;
    public Color32 Color, LensColor;
    public FabricationLightChannel Light;

    /// <summary>Two parts with the same one, other than 0, are mirror twins.</summary>
    public byte MirrorLink;
    public byte Flags;

    public readonly bool Mirrored => (Flags & FlagMirrored) != 0;
}
