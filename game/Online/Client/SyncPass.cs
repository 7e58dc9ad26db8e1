using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

/// <summary>Sends all that waits. It keeps no work itself: each step keeps its own until the server has taken it.</summary>
public sealed class SyncPass(SupabaseBootstrap client)
{
    static readonly float[] RetrySeconds = [15, 30, 60, 120, 300];

    bool dirty;
    int failures;
    float retryAt;

    public bool IsRunning { get; private set; }

    /// <summary>The server failed a step of this cycle, so it is tried again later.</summary>
    public bool StepFailed { get; private set; }

    /// <summary>However many come during a pass, they cause one more cycle.</summary>
    public void Request(string reason)
    {
        dirty = true;
        if (IsRunning || !client.SyncCanContinue || !client.SessionEstablished) return;
        Step(Sync, $"Sync pass starting ({reason}).");
        client.StartRoutine(Run());
    }

    public void MarkStepFailed() => StepFailed = true;

    public void NoteResponse(NetResponse response) => StepFailed |= response.IsServerSide;

    public void RetryWhenDue()
    {
        if (retryAt <= 0 || Time.UnscaledNow < retryAt) return;
        retryAt = 0;
        Request("retrying after a server error");
    }

    public void ForgetRetry() => retryAt = 0;

    /// <summary>
    /// An exception stops only the routine that threw it, however deeply that is nested. Nothing goes on once another career is played: it
    /// would do with one player's account what was meant for another's.
    /// </summary>
    public IEnumerator Guarded(IEnumerator step)
    {
        using var disposal = step as IDisposable;
        SaveCoordinator career = SaveCoordinator.Current;
        while (SaveCoordinator.Current == career && TryAdvance(step))
            yield return step.Current is IEnumerator nested ? Guarded(nested) : step.Current;
    }

    IEnumerator Run()
    {
        IsRunning = true;
        try
        {
            while (dirty && client.SyncCanContinue)
            {
                dirty = false;
                StepFailed = false;
                SaveCoordinator career = SaveCoordinator.Current;
                foreach (IEnumerator step in client.SyncSteps())
                {
                    yield return Guarded(step);
                    if (!client.SyncCanContinue) yield break;
                    if (SaveCoordinator.Current != career) break;
                }
                EndCycle();
            }
        }
        finally
        {
            IsRunning = false;
            if (!client.SyncCanContinue) Think(Sync, "Sync pass stopped because the device went offline or changes hands; it resumes later.");
        }
    }

    void EndCycle()
    {
        if (!StepFailed)
        {
            failures = 0;
            Ok(Sync, "Sync pass complete; nothing is waiting to be sent.");
            return;
        }
        float delay = RetrySeconds[Math.Min(failures++, RetrySeconds.Length - 1)];
        retryAt = Time.UnscaledNow + delay;
        Warn(Sync, $"Sync pass finished with server-side failures; the queued work is kept and retried in {delay:F0}s.");
    }

    bool TryAdvance(IEnumerator step)
    {
        try
        {
            return step.MoveNext();
        }
        catch (Exception exception)
        {
            MarkStepFailed();
            Fail(Sync, $"A sync step threw and was stopped: {exception}");
            return false;
        }
    }
}
