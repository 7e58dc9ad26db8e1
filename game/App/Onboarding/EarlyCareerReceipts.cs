using Vantor.Story;

namespace Vantor.App;

/// <summary>Remembers the moments of the opening that happen only once, and says where the player must be led next.</summary>
public static partial class EarlyCareerReceipts
{
    public const int CurrentDesignVersion = 1;

    public const string GarageLandmarkSeen = "opening.garage_landmark_seen";
    public const string MaintenanceBriefingSeen = "opening.garage_maintenance_briefing_seen";
    public const string Level2UnlockSeen = "opening.level2_unlock_seen";
    public const string PaintTourCompleted = "opening.paint_tour_completed";
    public const string OnlineIntroSeen = "opening.online_intro_seen";

    public static readonly IReadOnlyList<string> StoryOrder =
        [GarageLandmarkSeen, MaintenanceBriefingSeen, Level2UnlockSeen, PaintTourCompleted, OnlineIntroSeen];

    public static OnboardingSaveData Data => SaveCoordinator.Data.onboarding;
    public static int DesignVersion => Data.earlyCareerDesignVersion;

    public static bool GarageRevealPending => HasFirstStar && !GarageLandmarkKnown;
    public static bool GarageLandmarkKnown => HasReceipt(GarageLandmarkSeen) || PrologueProgress.Complete;
    public static bool OnlineIntroPending => HasReceipt(PaintTourCompleted) && !HasReceipt(OnlineIntroSeen);
    public static bool PaintTourPending => PrologueProgress.Complete && !HasReceipt(PaintTourCompleted);
    public static bool PaintTourRequired => PaintTourPending && HasReceipt(Level2UnlockSeen) && GarageLandmarkKnown;

    public static bool MaintenanceLocationPending =>
        HasFirstStar && PrologueProgress.PendingMission?.Id == PrologueProgress.FirstUpgradeMissionId;

    public static bool GaragePreparationRequired =>
        HasFirstStar && !PrologueProgress.Complete && !PrologueProgress.MissionDone(PrologueProgress.FirstUpgradeMissionId);

    /// <summary>While it holds, the guided way into the garage is the only one open.</summary>
    public static bool GarageHandoffRequired => GaragePreparationRequired || PaintTourRequired;

    public static string DebugReadout => $"designVersion={DesignVersion}{(DesignVersion == 0 ? " (legacy or pending)" : "")}"
        + $" receipts=[{string.Join(',', Data.earlyCareerReceiptIds)}] grants=[{string.Join(',', Data.earlyCareerGrantIds)}]"
        + $" attempts={Data.eventAttempts.Count}";

    static bool HasFirstStar => CareerStars.Total >= 1;

    public static bool HasReceipt(string id) => Data.earlyCareerReceiptIds.Contains(id);

    /// <summary>Committed by the start of the new game that calls it.</summary>
    public static void StampNewProfile()
    {
        if (DesignVersion == 0) Data.earlyCareerDesignVersion = CurrentDesignVersion;
    }

    /// <summary>False when the moment was recorded before.</summary>
    public static bool RecordReceipt(string id)
    {
        if (string.IsNullOrEmpty(id) || HasReceipt(id)) return false;
        SaveCoordinator.Transact(SaveReason.Onboarding, () =>
        {
            Data.earlyCareerReceiptIds.Add(id);
            if (id == PaintTourCompleted) GrantPaintTourSilver();
            SaveCoordinator.RequestCommit(SaveReason.Onboarding);
        });
        return true;
    }
}
