using Vantor.UI.Framework;

namespace Vantor.Story;

// Another try on the spot, under a wipe, or the way out.
public sealed partial class PartsRunDirector
{
    const float RetryWipeHold = 0.2f;

    public static event Action AttemptRestaged;

    public int Retries { get; private set; }

    /// <summary>A lost load is tried again from the pickup; a career job that is delivered is over.</summary>
    public void RequestRetry()
    {
        if (!SessionActive) return;
        if (HasResult && LastResult.Delivered && config.IsCareerJob) RequestExit();
        else if (HasResult && LastResult is { Delivered: false, Origin: not PartsRunStart.LoadedBench })
            BeginRetry(PartsRunStart.PickupRetry);
        else BeginRetry(StartMode);
    }

    public void RequestRestart()
    {
        if (SessionActive) BeginRetry(StartMode == PartsRunStart.LoadedBench ? StartMode : PartsRunStart.FullJob);
    }

    public bool RequestPickupRetry()
    {
        if (!SessionActive || !pickupReached) return false;
        BeginRetry(PartsRunStart.PickupRetry);
        return true;
    }

    public void RequestExit()
    {
        if (!SessionActive) return;
        StopFlow();
        MenuNavigator.Instance?.EndRun();
    }

    void BeginRetry(PartsRunStart start)
    {
        // A second press would have the wipe close and open once more.
        if (wipesInFlight > 0) return;
        AttemptVersion++;
        Retries++;
        StartFlow(Retry(AttemptVersion, IsOneWay ? PartsRunStart.FullJob : start));
    }

    IEnumerator Retry(int version, PartsRunStart start)
    {
        int? staged = null;
        yield return UnderWipe(version, 1f, RetryWipeHold, () =>
        {
            staged = Restage(start);
            if (Phase == PartsRunPhase.ReturnReveal) StartRoutine(RollOn(AttemptVersion));
        });
        if (staged != AttemptVersion || Phase != PartsRunPhase.Departure) yield break;
        yield return Departure(AttemptVersion);
        if (staged == AttemptVersion) car.SetFrozen(false);
    }

    /// <returns>The new attempt's version.</returns>
    int Restage(PartsRunStart start)
    {
        rig?.EndFinishLookBack();
        MenuNavigator.Instance?.ReturnToDriving();
        StoryRaceContext.ResetResult();
        SideWork.RefreshJobAssist(config);
        PrepareAttempt(start);
        if (config.IsCareerJob) MapCareerEvents.BeginAttempt(config, runId: null);
        AttemptRestaged.Raise();
        return AttemptVersion;
    }
}
