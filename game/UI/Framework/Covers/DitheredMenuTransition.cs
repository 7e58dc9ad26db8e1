/*
 * Covers the screen with a shader wipe while a caller's work runs, then uncovers it. Play is the
 * whole path: it waits its turn, Begin sets up the material, Animate drives the cover and later
 * the reveal, and the work with its settling lies between them. Playing marks the whole run and
 * makes other callers wait, while Covered holds only from the full cover to the start of the
 * reveal. A press made early on bare ground is handed on after the reveal.
 */
using Vantor.Car;
using Vantor.Car.Preview;

namespace Vantor.UI.Framework;

public enum DitheredTransitionDirection { Forward, Reverse }

public enum DitheredTransitionTone { Black, White }

/// <summary>The wipe that hides heavy work: it covers the screen, has the work done, lets the frames settle, and opens again.</summary>
public sealed partial class DitheredMenuTransition : Component
{
    const int MaxSettleFrames = 6;
    const float MaxQueueSeconds = 5f;
    const float Covering = 0f, Revealing = 1f;

    [Authored(Optional = true)] Image wipeImage;
    [Authored] float coverSeconds = 0.48f, minimumBlackSeconds = 0.2f, revealSeconds = 0.52f;
    [Authored] Curve motionCurve = Curve.EaseInOut(0f, 0f, 1f, 1f);

    Material runtimeMaterial;

    public bool Playing { get; private set; }
    /// <summary>
    /// Each assignment is passed on to ScriptedDriveKinematics as well.
    /// </summary>
    public bool Covered { get; private set => ScriptedDriveKinematics.ViewCovered = field = value; }

    /// <summary>The caller runs these steps to their end. They wait for a wipe that is already playing.</summary>
    /// <param name="minimumHoldSeconds">Negative for the wipe's own.</param>
    /// <param name="coveredSequence">Is given the work and runs in its place, for a cover with a show of its own.</param>
    public IEnumerator Play(
        Action onCoveredWork, DitheredTransitionDirection direction = DitheredTransitionDirection.Forward,
        DitheredTransitionTone tone = DitheredTransitionTone.Black, float durationScale = 1f, float minimumHoldSeconds = -1f,
        bool blockInput = true, Func<Action, IEnumerator>? coveredSequence = null)
    {
        for (float waited = 0f; Playing && waited <= MaxQueueSeconds; waited += Time.UnscaledFrame) yield return null;
        if (Playing) Log.Warning("[DitheredMenuTransition] A wipe never finished; running the next one's work without a wipe.");
        // The work is done even if no wipe can be shown, but coveredSequence is then left out.
        if (Playing || runtimeMaterial == null)
        {
            onCoveredWork?.Invoke();
            yield break;
        }
        try
        {
            Begin(direction, tone, blockInput);
            // The floor keeps a scale of zero or less from giving no time at all: the default
            // cover then takes 0.024 s.
            float scale = MathF.Max(durationScale, 0.05f);
            yield return Animate(Covering, coverSeconds * scale);
            // The hold counts from here, so work and settling use it up: if they take 0.15 s of
            // the default 0.2, only 0.05 s remains.
            float coveredAt = Time.UnscaledNow;
            if (coveredSequence != null) yield return coveredSequence(onCoveredWork);
            else onCoveredWork?.Invoke();
            yield return MenuMotion.Settle(MaxSettleFrames);
            yield return RuntimeCarPreviewService.FinishUnseen();
            Assets.SweepUp(makesRoom: true);
            Graphics.DrawUnseen();
            yield return null;
            yield return MenuMotion.HoldUntil(coveredAt, minimumHoldSeconds >= 0f ? minimumHoldSeconds : minimumBlackSeconds);
            yield return Animate(Revealing, revealSeconds * scale);
            // Posted and not called, so that the press is meant for a screen from which the block
            // below has removed the wipe.
            MainThread.Post(HandOnPress);
        }
        finally
        {
            // Also reached when the work throws; otherwise Playing would stay set and hold up the
            // next caller for the full queue time.
            Covered = Playing = Node.Active = false;
        }
    }

    protected override void OnCreate()
    {
        wipeImage ??= Node.FindInChildren<Image>()!;
        if (wipeImage?.Material is not { } authored) Log.Error("[DitheredMenuTransition] The authored wipe image/material is missing.");
        else
        {
            // A copy, so that the properties set for each wipe do not alter the authored material.
            // It belongs to this component, which destroys it in OnDestroy.
            wipeImage.Material = runtimeMaterial = authored.Copy();
            runtimeMaterial.Name = authored.Name + " (Runtime)";
        }
        Node.Active = false;
    }

    protected override void OnDestroy() => runtimeMaterial?.Destroy();

    void Begin(DitheredTransitionDirection direction, DitheredTransitionTone tone, bool blockInput)
    {
        Playing = Node.Active = true;
        (early, isKeyEarly) = (null, false);
        wipeImage.Touchable = blockInput;
        runtimeMaterial.Properties.Set("_Reverse", direction == DitheredTransitionDirection.Reverse ? 1f : 0f);
        runtimeMaterial.Properties.Set("_Color", tone == DitheredTransitionTone.White ? Color.White : Color.Black);
    }

    IEnumerator Animate(float phase, float seconds)
    {
        runtimeMaterial.Properties.Set("_Phase", phase);
        return MenuMotion.Over(seconds, t =>
        {
            // The end is exactly 1 whatever the authored curve gives. IsBare depends on it: at the
            // farthest pixel it needs 1 * 1.55 to reach 1 + 0.55.
            runtimeMaterial.Properties.Set("_Progress", t < 1f ? MenuMotion.Ease(motionCurve, t) : 1f);
            // The first step of the reveal sets this back to false.
            Covered = phase == Covering && t >= 1f;
        });
    }
}
