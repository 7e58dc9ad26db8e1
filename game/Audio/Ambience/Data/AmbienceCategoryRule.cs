namespace Vantor.Audio;

public enum AmbienceCategory { Plain, Wind, Foliage, Insect, Life, Human, Thunder, Tools }

public enum AmbienceZoneChannel { None, Wind, Foliage, Life }

/// <summary>How one kind of sound answers speed, zones and rain. A level is its base plus its slope times the speed factor.</summary>
public sealed class AmbienceCategoryRule
{
    public AmbienceCategory category;
    public AmbienceZoneChannel zoneChannel;
    public float bedBase = 1f, bedSpeedSlope = -0.6f, bedSpeedCurve = 1f;
    public float bedSpeedTopKmh;    // 0: the settings' own range of speeds
    public float spotBase = 1f, spotSpeedSlope = -0.7f, spotRateScale = 1f;
    public bool spotsOnlyInRain;

    public static AmbienceCategoryRule[] CreateDefaults() =>
    [
        new() { category = AmbienceCategory.Plain },
        new()
        {
            category = AmbienceCategory.Wind, zoneChannel = AmbienceZoneChannel.Wind,
            bedBase = 0.14f, bedSpeedSlope = 24.86f, bedSpeedCurve = 2f, bedSpeedTopKmh = 260f, spotSpeedSlope = -0.05f,
        },
        new() { category = AmbienceCategory.Foliage, zoneChannel = AmbienceZoneChannel.Foliage, bedSpeedSlope = -0.7f },
        new() { category = AmbienceCategory.Insect, bedSpeedSlope = -0.93f },
        new() { category = AmbienceCategory.Life, zoneChannel = AmbienceZoneChannel.Life },
        new() { category = AmbienceCategory.Human, zoneChannel = AmbienceZoneChannel.Life },
        new() { category = AmbienceCategory.Thunder, spotSpeedSlope = -0.25f, spotRateScale = 0.5f, spotsOnlyInRain = true },
        new() { category = AmbienceCategory.Tools },
    ];

    /// <summary>For a category that the settings have no rule for.</summary>
    public static AmbienceCategoryRule Fallback(AmbienceCategory category) =>
        new() { category = category, spotsOnlyInRain = category == AmbienceCategory.Thunder };
}
