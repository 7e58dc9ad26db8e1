namespace Vantor.Economy;

/// <summary>A loaded advert, which tells the listener how its showing goes.</summary>
public interface IRewardedAd : IDisposable
{
    void Show(IRewardedAdNetworkListener listener);
}

/// <summary>
/// What the platform has for adverts and their consent. This one is the desktop's: no network serves it, so every load fails
/// and there is nothing to consent to. Callbacks may come on any thread; no error means success.
/// </summary>
public class AdSource
{
    public virtual string Name => "no ad network";
    public virtual bool PrivacyOptionsRequired => false;
    public virtual bool CanRequestAds => false;

    public virtual void Initialize(string? appKey, Action<string?> finished) => finished(null);

    public virtual void Load(string? adUnitId, Action<IRewardedAd> loaded, Action<string> failed) => failed(Name);

    public virtual void ShowPrivacyOptions(Action<string?> dismissed) => dismissed(null);
}
