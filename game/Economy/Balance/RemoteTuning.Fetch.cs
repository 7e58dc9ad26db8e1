using Vantor.App;

namespace Vantor.Economy;

public static partial class RemoteTuning
{
    static readonly TimeSpan FetchTimeout = TimeSpan.FromSeconds(20);

    /// <summary>Asks the server for all of its remote values. Set by whoever can reach it.</summary>
    public static Func<Task<IReadOnlyDictionary<string, string>>> Source { get; set; }

    /// <summary>The one fetch of this run. A failure keeps the saved values.</summary>
    public static async void FetchForNextLaunch()
    {
        if (fetchStarted) return;
        fetchStarted = true;
        EnsureLoaded();
        if (Source == null)
        {
            Log.Warning("[Tuning] Remote Config unavailable: no server is set; keeping saved values.");
            return;
        }
        try
        {
            IReadOnlyDictionary<string, string> values = await Source().WaitAsync(FetchTimeout);
            Stage(values);
            DeviceGraphicsOverrides.CacheForNextLaunch(values);
        }
        catch (Exception exception)
        {
            string reason = exception is OperationCanceledException ? "cancelled" : exception.GetBaseException().Message;
            Log.Info($"[Tuning] Fetch failed ({reason}); keeping saved values.");
        }
    }
}
