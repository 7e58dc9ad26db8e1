using Vantor.Online;
using Vantor.UI.Framework;
using Vantor.UI.Popups;

namespace Vantor.UI.Rewards;

/// <summary>Tells the player of each gift once, at a calm moment on a hub screen.</summary>
public static class GiftNotice
{
    /// <summary>The texts of one gift, each after its key.</summary>
    public readonly record struct Words(
        string Id, string TitleKey, string Title, string MessageKey, string Message, string FeedKey, string Feed);

    const float SettleWaitSeconds = 3f;

    static readonly Words[] Announced =
    [
        new(FounderGift.Id,
            "ui.gift.pre.title", "PRE GIFT",
            "ui.gift.pre.message", "Thanks for pre-registering! 200 Gold is yours, and so is the PRE badge.",
            "ui.gift.pre.feed", "GOT THE PRE GIFT: 200 GOLD"),
        new("day_one",
            "ui.gift.day_one.title", "DAY ONE",
            "ui.gift.day_one.message", "You raced in launch week! The Day One rims are yours, and so is the DAY ONE badge.",
            "ui.gift.day_one.feed", "RACED IN LAUNCH WEEK: DAY ONE"),
    ];

    /// <summary>In the order in which they came.</summary>
    public static IReadOnlyList<GiftRecordData> Received => Records;

    static List<GiftRecordData> Records => SaveCoordinator.Data.profile.gifts;

    public static void Install()
    {
        ClubEconomy.EntitlementAdded -= OnEntitlementAdded;
        ClubEconomy.EntitlementAdded += OnEntitlementAdded;
        SafeMoment.Changed -= ShowSoon;
        SafeMoment.Changed += ShowSoon;
    }

    public static int IndexOf(string id) => Array.FindIndex(Announced, words => words.Id == id);

    /// <summary>The line of a known gift in the friends' feed.</summary>
    public static string? FeedLine(string id) =>
        IndexOf(id) is >= 0 and var index ? LocalizationService.Get(Announced[index].FeedKey, Announced[index].Feed) : null;

    public static void TryShow()
    {
        if (FirstUnshown() is not { } record || PopupService.Instance is not { } popups) return;
        if (!SafeMoment.MayShow || !IsHub(SafeMoment.CurrentScreen)) return;

        // No moment is safe while the gift or its notice shows, and the notice's closing lets the next gift follow.
        SafeMoment.WatchPopups(popups);
        record.shown = true;
        SaveCoordinator.RequestCommit(SaveReason.Profile);

        Words words = Announced[IndexOf(record.id)];
        popups.ShowMessage(
            LocalizationService.Get(words.TitleKey, words.Title), LocalizationService.Get(words.MessageKey, words.Message),
            LocalizationService.Get("ui.gift.ok", "NICE!"), sign: "UI/Icons/box");
    }

    // A screen that has just come still moves.
    static void ShowSoon()
    {
        if (FirstUnshown() != null) MenuNavigator.Instance.OrNull()?.StartRoutine(ShowOnceSettled());
    }

    static IEnumerator ShowOnceSettled()
    {
        yield return SafeMoment.WaitFor(() => SafeMoment.MayShow, SettleWaitSeconds);
        TryShow();
    }

    static void OnEntitlementAdded(string id, bool restore)
    {
        if (restore || IndexOf(id) < 0 || Records.Exists(record => record?.id == id)) return;
        Records.Add(new() { id = id, at = TimeProvider.System.GetUtcNow().ToUnixTimeSeconds() });
        SaveCoordinator.RequestCommit(SaveReason.Profile);
        ShowSoon();
    }

    static GiftRecordData? FirstUnshown() => Records.Find(record => record is { shown: false } && IndexOf(record.id) >= 0);

    // By name, so that the economy does not depend on the screens.
    static bool IsHub(Type? screen) =>
        screen?.Name is "MainMenuScreenView" or "PlayScreenView" or "VuviriCityMapScreenView" or "OnlineScreenView";
}
