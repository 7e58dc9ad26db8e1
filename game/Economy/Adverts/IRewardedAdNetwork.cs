namespace Vantor.Economy;

/// <summary>Loads and shows rewarded adverts, one at a time.</summary>
public interface IRewardedAdNetwork : IDisposable
{
    string Name { get; }
    bool Initialized { get; }
    bool IsReady { get; }
    bool Configured { get; }

    void Initialize();
    void Load();
    bool Show();
    void DropLoadedAd();
}

/// <summary>Hears what a network does, on any thread.</summary>
public interface IRewardedAdNetworkListener
{
    void OnNetworkInitialized(bool succeeded, string? error);
    void OnAdLoaded();
    void OnAdLoadFailed(string reason);
    void OnAdOpened();
    void OnAdShowFailed(string reason);
    void OnAdRewarded(string reward);
    void OnAdClosed();
}
