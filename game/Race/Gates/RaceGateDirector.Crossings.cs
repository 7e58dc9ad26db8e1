using Vantor.Environment;
using Vantor.Track;

namespace Vantor.Race;

public sealed partial class RaceGateDirector
{
    /// <summary>A longer step between two frames is a jump, not a drive through a gate.</summary>
    const float MaxCrossingStep = 60f;
    const float SwapLapFraction = 0.4f, ForceSwapLapFraction = 0.9f, SwapHiddenDistanceSqr = 150f * 150f;

    Camera viewCamera;
    float finishVisibility, startWord = 1f;
    bool startWordGoes;
    float? previousCarDistance;

    /// <summary>The number of completed laps at which the car meets the shared gate's present wording.</summary>
    int shownCrossing;

    bool SharedGateIsOutOfView
    {
        get
        {
            if (StartGate == null || EnvironmentCameraResolver.CachedMain(ref viewCamera) is not { } camera) return true;
            Vector3 sight = StartGate.Node.Position - camera.Node.Position;
            return sight.LengthSquared() > SwapHiddenDistanceSqr || Vector3.Dot(sight, camera.Node.Forward) < 0f;
        }
    }

    void ShowCrossing(int crossing)
    {
        shownCrossing = crossing;
        if (crossing > 0) startWordGoes = false;
        if (crossing < 1) StartGate?.ShowStart();
        else if (crossing >= TotalLaps) StartGate?.ShowFinish();
        else if (crossing + 1 < TotalLaps) StartGate?.ShowLap(crossing + 1, TotalLaps);
        else StartGate?.ShowFinalLap();
    }

    /// <summary>As the camera moves in for the start, the gate's word comes to stand behind the countdown's own.</summary>
    void ClearForCountdown(int remaining) => startWordGoes = remaining <= 1;

    void FadeStartWord()
    {
        const float FadeSeconds = 0.3f;
        startWord = startWordGoes ? MathF.Max(startWord - Time.UnscaledFrame / FadeSeconds, 0f) : 1f;
        StartGate?.SetBannerVisibility(startWord);
    }

    /// <summary>The camera follows the car through the finish, where the HUD writes a word of its own.</summary>
    void FadeFinish(HologramRaceGate? gate)
    {
        const float FadeSeconds = 0.35f;
        finishVisibility -= Time.UnscaledFrame / FadeSeconds;
        gate?.SetVisibility(finishVisibility);
    }

    /// <summary>The words change while nobody looks, so that the car meets those of the lap it is about to enter.</summary>
    void UpdateSharedWording()
    {
        if (FinishLineTrigger.Instance is not { } run) return;
        int completed = Math.Min(run.CompletedLaps, TotalLaps);
        if (shownCrossing < completed) ShowCrossing(completed);
        if (shownCrossing != completed || completed == TotalLaps) return;
        float lapShare = run.Progress01 * TotalLaps - completed;
        if (lapShare >= ForceSwapLapFraction || (lapShare >= SwapLapFraction && SharedGateIsOutOfView)) ShowCrossing(completed + 1);
    }

    void TrackCrossings()
    {
        if (!car.IsAlive()) return;
        (float now, float before) = (car.RoadDistance, previousCarDistance ?? car.RoadDistance);
        previousCarDistance = now;
        if (!running || road.SignedDistanceDelta(before, now) is <= 0f or > MaxCrossingStep) return;
        if (Crossed(startGateDistance)) StartGate?.Pulse();
        if (Crossed(finishGateDistance)) FinishGate?.Pulse();

        bool Crossed(float gate) => road.SignedDistanceDelta(gate, before) < 0f && road.SignedDistanceDelta(gate, now) >= 0f;
    }
}
