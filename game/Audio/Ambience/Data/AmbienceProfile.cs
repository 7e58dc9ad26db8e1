namespace Vantor.Audio;

/// <summary>The lining of a road's tunnels. With None they get no echo and no hum.</summary>
public enum AmbienceTunnelKind { None, Stone, Panel }

/// <summary>What a place sounds like. A road hands out the one that its level names.</summary>
public sealed class AmbienceProfile : Asset
{
    public string displayName = "";
    public List<AmbienceBed> beds = [];
    public AmbienceRainBed rainBed = new();
    public List<AmbienceSpotFamily> spotFamilies = [];
    public float callRateScale = 20f;
    public float familyMinSeconds = 7f;
    public float betweenCallsSeconds = 2.5f;
    public List<AmbienceZone> zones = [];
    public AmbienceBed humBed = new();
    public AmbienceTunnelKind tunnelKind = AmbienceTunnelKind.Stone;
    public List<AmbienceAcousticRange> acousticRanges = [];

    protected override void OnLoaded()
    {
        foreach (AmbienceBed bed in beds.Append(humBed).Concat(zones.Select(zone => zone.extraBed))) bed?.EnsureArrays();
        foreach (AmbienceSpotFamily family in spotFamilies) family.EnsureArrays();
    }
}
