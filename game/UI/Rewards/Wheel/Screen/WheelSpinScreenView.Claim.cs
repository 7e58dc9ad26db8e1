/*
 * Remembers whether the player came for a claim, and decides which way out is offered. The flags
 * are static, so they can be armed without an instance, and hiding the screen clears them. A
 * mission claim also counts as a daily one and carries a continuation, which OnBackRequested runs
 * in place of the usual way back.
 */
using Vantor.UI.Framework;

namespace Vantor.UI.Rewards;

// When the missions send the player here with a spin that they paid, the way out leads on to wherever the missions were going.
public sealed partial class WheelSpinScreenView
{
    static Action? missionRewardContinuation;

    /// <summary>
    /// What the navigator was last told, so that RefreshWayOut bothers it only on a change.
    /// </summary>
    bool backOffered = true;

    static WheelSpinScreenView() => GameLoop.Resetting += ResetDailyClaim;

    public static bool IsDailyClaim { get; private set; }
    public static bool IsMissionRewardClaim { get; private set; }

    public static void ArmMissionRewardClaim(Action continuation) =>
        (missionRewardContinuation, IsMissionRewardClaim, IsDailyClaim) = (continuation, true, true);

    public static void ArmDailyClaim() => (missionRewardContinuation, IsMissionRewardClaim, IsDailyClaim) = (null, false, true);

    public static void ResetDailyClaim() => (missionRewardContinuation, IsMissionRewardClaim, IsDailyClaim) = (null, false, false);

    public override bool OffersBack(BackButton plaque) => backOffered;

    public override bool OnBackRequested()
    {
        if (missionRewardContinuation is not { } continuation) return false;
        // Cleared before it is called, so a further back request cannot run it twice.
        missionRewardContinuation = null;
        EndDailyClaim();
        continuation();
        return true;
    }

    static void EndDailyClaim()
    {
        IsDailyClaim = false;
        MenuNavigator.RefreshBackState();
    }

    void OnClaimPressed()
    {
        if (!interactionLocked && MenuNavigator.Instance is { AcceptsUserNavigation: true } navigator) navigator.SystemBack();
    }

    // With three reels the back plaque itself reads CLAIM.
    void RefreshWayOut()
    {
        // Claim button and back are not offered together, and neither is while locked. A daily
        // claim with one reel shows the button; with three, the back plaque.
        bool claimShown = IsDailyClaim && !interactionLocked && !Triple, offered = !interactionLocked && !claimShown;
        SetShown(claimButton, claimShown);
        if (offered == backOffered) return;

        backOffered = offered;
        MenuNavigator.RefreshBackState();
    }
}
