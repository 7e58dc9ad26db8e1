using Vantor.UI.Widgets;

namespace Vantor.UI.Framework;

/// <summary>The film of the game's title that crosses a wipe. It stands still while the work under the cover is done.</summary>
public sealed class TitleEyecatchTransition : Component
{
    const int MaxSettleFrames = 6;
    const float MaxWaitSeconds = 6f;

    [Authored(Optional = true)] PackedAlphaVideo video;
    [Authored] int holdFrame = 31, exitFrame = 44;

    public bool Ready => video is { Failed: false, HasFrame: true };
    public bool Playing { get; private set; }

    /// <summary>Gets the film ready, unseen, so that it starts without delay.</summary>
    public void Warm()
    {
        if (video is not { Failed: false }) return;
        video.Visible = false;
        video.Prepare();
    }

    public bool TryBegin()
    {
        if (Playing || !Ready) return false;
        Playing = true;
        video.Visible = true;
        video.PlayFromStart(pauseAt: holdFrame);
        return true;
    }

    /// <summary>The work runs exactly once, also when these steps are cut short.</summary>
    public IEnumerator CoveredSequence(Action onCoveredWork, float minimumHold)
    {
        Action? work = onCoveredWork;
        try
        {
            yield return WaitForFrame(holdFrame);
            float pausedAt = Time.UnscaledNow;

            // The title must be on the screen before work begins that may hold up everything.
            yield return null;
            work = null;
            onCoveredWork.Raise();
            yield return MenuMotion.Settle(MaxSettleFrames);
            yield return MenuMotion.HoldUntil(pausedAt, minimumHold);
            video.Resume();
            yield return WaitForFrame(exitFrame);
        }
        finally
        {
            work?.Invoke();
        }
    }

    public IEnumerator Finish()
    {
        yield return WaitForFrame(int.MaxValue);
        Stop();
    }

    public void Stop()
    {
        Playing = false;
        video?.Visible = false;
        if (video is { Failed: false }) video.Park();
    }

    protected override void OnCreate()
    {
        if (video == null) Log.Error("[TitleEyecatchTransition] The packed-alpha video is not assigned.");
    }

    IEnumerator WaitForFrame(int frame)
    {
        for (float waited = 0f; waited < MaxWaitSeconds; waited += Time.UnscaledFrame)
        {
            if (video.Frame >= frame || video.Finished || video.Failed) break;
            yield return null;
        }
    }
}
