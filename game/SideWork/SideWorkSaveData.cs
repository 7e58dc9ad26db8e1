/*
 * Holds what the board of side work keeps in the save. SideWorkSaveData is the root, and its lists
 * carry the offers, the regular rivals and the grudges. Kinds, times and weathers are kept as
 * plain numbers, which SideOffers and SideWork cast back to enums. Normalize fills in lists and
 * arrays that are missing.
 */
namespace Vantor.Story;

/// <summary>The board of side jobs and street races, as it is saved with the story.</summary>
public sealed class SideWorkSaveData
{
    public List<SideWorkOffer> offers = [];
    public List<string> receipts = [];    // attempts already settled
    public int serial;
    public int hotPaidWindow;
    public int hotDrawnWindow;
    public long hotPlayMark;
    public bool hotIntroDone;
    public int sideWins;
    public long lastSeenUtc;
    public int returnBudget;
    public List<SideGrudge> grudges = [];
    public int stepWins;
    public int stepStars;
    public int postSeasonWins;
    public string lastRace;
    public string lastJob;
    public string lastWonStage;
    public int lastWonSerial;
    public int sideSeed;
    public int sideTierFloor;
    public int[] passWins = new int[3];
    public int[] passStreak = new int[3];
    public List<SideRegular> regulars = [];

    /// <summary>
    /// A shallow copy: lists and arrays are shared, so an offer added through one shows in the
    /// other, while a change to serial does not.
    /// </summary>
    internal SideWorkSaveData Clone() => (SideWorkSaveData)MemberwiseClone();

    /// <summary>
    /// Afterwards the lists exist, offers and grudges hold no null entries, and both pass arrays
    /// have at least three places.
    /// </summary>
    internal void Normalize()
    {
        (offers ??= []).RemoveAll(offer => offer == null);
        (grudges ??= []).RemoveAll(grudge => grudge == null);
        receipts ??= [];
        regulars ??= [];
        // A null array fails the pattern as well, and Array.Resize then makes a new one. Values
        // are kept: [4] becomes [4, 0, 0], and a longer array stays as it is.
        if (passWins is not { Length: >= 3 }) Array.Resize(ref passWins, 3);
        if (passStreak is not { Length: >= 3 }) Array.Resize(ref passStreak, 3);
    }
}

/// <summary>One offer on the board.</summary>
public sealed class SideWorkOffer
{
    public string id;
    /// <summary>
    /// Cast to SideWorkKind, so 6 is Collect.
    /// </summary>
    public int kind;
    public string trackId;
    public string stageId;
    public string? finishStageId;
    public int time;
    public int regular = -1;    // the recurring rival behind a sprint, if any
    public int losses;
    public int silverEarned;
    public string? placeA;
    public string? placeB;
    public string? dropId;
    public float dropStation;
    public int dropSide;
    /// <summary>
    /// Reaches the pin only for a DriftBattle, and only when not empty.
    /// </summary>
    public string driftSection;
    public int[] driftTarget;
    public bool reverse;
    public int tier;
    public float anchor;
    public int weather;
    public bool hot;
    public bool hotAttempt;
    public int hotWindow;
    /// <summary>
    /// In Unix seconds, and read only while hot is set; the window has ended once the clock reaches
    /// this very second.
    /// </summary>
    public long hotEndsUtc;
    public bool accepted;
    public long drawnUtc;
    public int lifeSeconds;
    public string? rivalKey;
    public bool grudge;
    public bool done;
    /// <summary>
    /// While this is not empty the offer counts as being driven, and Dismiss refuses it.
    /// </summary>
    public string attemptId;
}

/// <summary>A rival whom the player keeps meeting.</summary>
public sealed class SideRegular
{
    public int seed;    // 0 until they have met
    public int wins;
    public int losses;
    public int tier;
    public int watchedMask;
    public string? carId;
    public int generation;
    public int carRound;
}

/// <summary>A rival who beat the player and will offer a rematch.</summary>
public sealed class SideGrudge
{
    public string rivalKey;
    public string carId;
    public int arc;
    public int pass;
    public int tier;
    public int wins;
    public int losses;
    public int wait;
    public bool raced;
}
