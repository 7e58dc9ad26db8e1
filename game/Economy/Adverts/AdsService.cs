/*
 * Keeps one component alive across scenes that joins the advert network, its privacy form and the
 * game. Network callbacks may arrive on any thread, so they are queued and run in OnFrame, where
 * the static events are raised. Claims do not take that road: ShowRewarded calls back directly.
 */
using System.Collections.Concurrent;

namespace Vantor.Economy;

/// <summary>The game's link to an advert network and its privacy form. Every reward is granted on the tap: no advert is shown.</summary>
public sealed class AdsService : Component, IRewardedAdNetworkListener
{
    static AdsService? instance;

    readonly ConcurrentQueue<Action> queued = new();
    AdSource source;
    IRewardedAdNetwork network;

    public static event Action RewardEarned;
    public static event Action<string> RewardedAdUnavailable;
    public static event Action<bool> RewardedAdReadinessChanged;

    public static bool IsRewardedReady => true;
    public static bool PrivacyOptionsRequired => AdRewards.Introduced && instance.IsAlive() && instance.source.PrivacyOptionsRequired;

    public static void Boot()
    {
        if (AdRewards.Introduced) EnsureInstance();
    }

    public static AdsService EnsureInstance(AdSource? source = null)
    {
        // While a service lives, it is returned as it is and the given source is ignored.
        if (instance.IsAlive()) return instance;
        var node = new Node("[Ads]");
        node.KeepAcrossScenes();
        instance = node.Add<AdsService>();
        // Connect sets the source and the network that the other methods rely on, so it must run
        // before the instance is handed out.
        instance.Connect(source ?? new());
        return instance;
    }

    /// <summary>
    /// Runs the reward before returning, so a claim made through AdRewards.Watch is already settled
    /// when that call ends.
    /// </summary>
    public static void ShowRewarded(Action rewarded, Action<string> unavailable) => rewarded?.Invoke();

    public static void ShowPrivacyOptions(Action closed)
    {
        var service = instance;
        // Without a service there is no form to wait for, so the caller is told at once. Otherwise
        // the answer waits for the queue.
        if (!service.IsAlive()) closed?.Invoke();
        else service.source.ShowPrivacyOptions(error => service.RunOnMainThread(() => service.OnFormClosed(error, closed)));
    }

    public void RunOnMainThread(Action action)
    {
        if (action != null) queued.Enqueue(action);
    }

    void IRewardedAdNetworkListener.OnNetworkInitialized(bool succeeded, string? error)
    {
        if (!succeeded) ReportUnavailable(error!);
    }

    void IRewardedAdNetworkListener.OnAdLoaded() => ReportReadiness();

    void IRewardedAdNetworkListener.OnAdLoadFailed(string reason) => ReportUnavailable(reason);

    void IRewardedAdNetworkListener.OnAdOpened() => ReportReadiness();

    void IRewardedAdNetworkListener.OnAdShowFailed(string reason) => ReportUnavailable(reason);

    void IRewardedAdNetworkListener.OnAdRewarded(string reward) => RunOnMainThread(() => RewardEarned.Raise());

    void IRewardedAdNetworkListener.OnAdClosed() => ReportReadiness();

    /// <summary>
    /// Runs until the queue is empty, so an action queued by another action still runs in the same
    /// frame.
    /// </summary>
    protected override void OnFrame()
    {
        while (queued.TryDequeue(out var action)) action.Raise();
    }

    protected override void OnDestroy()
    {
        network?.Dispose();
        // Clears the field only for the current instance, so a late end of an older one does not
        // lose its successor.
        if (instance == this) instance = null;
    }

    void Connect(AdSource platform)
    {
        var settings = MonetizationPlatformSettings.Instance;
        source = platform;
        network = new MediationRewardedNetwork(this, settings?.MediationAndroidAppKey, settings?.MediationAndroidRewarded, source);
        Log.Info($"[Ads] Rewarded ads use {network.Name}.");
    }

    void OnFormClosed(string? error, Action closed)
    {
        if (error != null) Log.Warning("[Ads] Privacy options failed: " + error);
        // If adverts may no longer be requested, the loaded one is dropped and listeners hear of
        // it before the caller continues.
        if (!source.CanRequestAds)
        {
            network.DropLoadedAd();
            RewardedAdReadinessChanged.Raise(false);
        }
        closed?.Invoke();
    }

    /// <summary>
    /// Readiness is read when the queued action runs, not when the callback came, so listeners get
    /// the state of that moment.
    /// </summary>
    void ReportReadiness() => RunOnMainThread(() => RewardedAdReadinessChanged.Raise(network.IsReady));

    void ReportUnavailable(string reason) => RunOnMainThread(() => RewardedAdUnavailable.Raise(reason));
}
