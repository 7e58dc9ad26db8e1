namespace Vantor.Audio;

/// <summary>What a place sounds like. A road hands out the one that its level names.</summary>
public sealed class AmbienceProfile : Asset
{
    public string displayName = "";
}
