namespace Vantor.Economy;

/// <summary>The keys of an advert network. They belong to a deployment: the game itself carries none.</summary>
public sealed class MonetizationPlatformSettings : Asset
{
    static readonly KeptAsset<MonetizationPlatformSettings> Kept = new("Monetization/MonetizationPlatformSettings");

    public string mediationAndroidAppKey;
    public string mediationAndroidRewarded;
    public string iosRewarded;

    public static MonetizationPlatformSettings? Instance => Kept.LoadOnce();

    public string? MediationAndroidAppKey => mediationAndroidAppKey?.Trim();
    public string? MediationAndroidRewarded => mediationAndroidRewarded?.Trim();
    public string? IosRewarded => iosRewarded?.Trim();
}
