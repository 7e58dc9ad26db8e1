namespace Vantor.Car.Preview;

/// <summary>Where a used car was found: one of four grounds before one of four backdrops, and how it is parked there.</summary>
public readonly record struct UsedStageLook
{
    public const int GroundCount = 4, BackgroundCount = 4;

    public UsedStageLook(int ground, int background, int yawDegrees)
    {
        (Ground, Background) = (Maths.Wrap(ground, GroundCount), Maths.Wrap(background, BackgroundCount));
        (YawDegrees, IsSet) = (Maths.Wrap(yawDegrees, 360), true);
    }

    public static UsedStageLook None => default;

    public bool IsSet { get; }
    public int Ground { get; }
    public int Background { get; }
    public int YawDegrees { get; }
    public string Key => IsSet ? $"g{Ground}b{Background}y{YawDegrees}" : "";

    /// <summary>Always the same look for one listing.</summary>
    public static UsedStageLook FromSeed(int seed)
    {
        uint mixed = (uint)seed;
        mixed = (mixed ^ (mixed >> 16)) * 0x7FEB352Du;
        mixed = (mixed ^ (mixed >> 15)) * 0x846CA68Bu;
        mixed ^= mixed >> 16;
        return new UsedStageLook((int)(mixed & 3), (int)((mixed >> 2) & 3), (int)((mixed >> 4) % 360));
    }

    public override string ToString() => IsSet ? Key : "none";
}
