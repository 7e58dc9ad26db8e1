/*
 * Holds at most one loaded advert and passes the source's answers on to the listener. Initialize
 * must succeed before Load does anything but report failure, and Show uses up what Load kept.
 * Answers that arrive after Dispose are discarded.
 */
namespace Vantor.Economy;

/// <summary>Gets rewarded adverts from the platform's source, with the keys of this deployment.</summary>
public sealed class MediationRewardedNetwork(IRewardedAdNetworkListener listener, string? appKey, string? adUnitId, AdSource source)
    : IRewardedAdNetwork
{
    IRewardedAd? ad;
    bool initializing;
    bool disposed;

    public string Name => source.Name;
    public bool Initialized { get; private set; }
    public bool IsReady => ad != null;
    public bool Configured => !string.IsNullOrWhiteSpace(appKey) && !string.IsNullOrWhiteSpace(adUnitId);

    public void Initialize()
    {
        // Ignores repeated calls while one is running or has succeeded. A failure clears both
        // flags, so another try is possible.
        if (initializing || Initialized) return;
        initializing = true;
        if (Configured) source.Initialize(appKey, FinishInitializing);
        else FinishInitializing("no app key or ad unit is set");
    }

    public void Load()
    {
        if (!Initialized) listener.OnAdLoadFailed("not initialised");
        else if (!IsReady) source.Load(adUnitId, Keep, listener.OnAdLoadFailed);
    }

    public bool Show()
    {
        if (ad is not { } loaded) return false;
        // Let go before showing, so IsReady is already false during callbacks and DropLoadedAd
        // cannot dispose an advert on show.
        ad = null;
        loaded.Show(listener);
        return true;
    }

    public void DropLoadedAd()
    {
        ad?.Dispose();
        ad = null;
    }

    public void Dispose()
    {
        disposed = true;
        DropLoadedAd();
    }

    void FinishInitializing(string? error)
    {
        if (disposed) return;
        (initializing, Initialized) = (false, error == null);
        listener.OnNetworkInitialized(Initialized, error);
    }

    void Keep(IRewardedAd loaded)
    {
        // Stored first, so that DropLoadedAd can dispose an advert that arrives after Dispose.
        ad = loaded;
        if (disposed) DropLoadedAd();
        else listener.OnAdLoaded();
    }
}
