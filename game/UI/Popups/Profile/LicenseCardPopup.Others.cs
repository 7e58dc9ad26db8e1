/*
 * Opens the card of another driver from a bare name, a friend entry or a leaderboard row. The
 * private ShowOther puts what is already known into a LicenseCardData, shows it at once and then
 * requests the profile card by id. The reply goes through Fill, whose calls raise the data's
 * Changed event, so the open card redraws itself. DriverButtons supplies the friend, report and
 * block actions, which need a profile id.
 */
using Vantor.Online;
using Vantor.UI.Online;
using Vantor.UI.Widgets;

namespace Vantor.UI.Popups;

// Another driver's card opens with the name alone, and fills when the server answers.
public static partial class LicenseCardPopup
{
    /// <summary>
    /// Without a profile id there is no request and there are no buttons, so the card keeps just
    /// the name.
    /// </summary>
    public static void ShowOther(string driverName) => ShowOther(null, driverName, driverActions: false);

    public static void ShowFriend(string? profileId, string? driverName) =>
        ShowOther(profileId, driverName, driverActions: true, friend: true);

    /// <summary>A board tells a driver's level and car already.</summary>
    public static void ShowOther(LeaderboardRow row, bool driverActions, bool friend = false) =>
        ShowOther(row.profile_id, row.username, driverActions, friend, row);

    static void ShowOther(string? profileId, string? driverName, bool driverActions, bool friend = false, LeaderboardRow? row = null)
    {
        const int unknown = LicenseCardData.Unknown;
        // This only reaches the car photo request. The data is built with isSelf false even for
        // the player's own row, so neither name editing nor the badge picker is offered.
        bool isOwn = row is { is_me: true };
        // A row level of 0 or less counts as unknown. Unknown level and distance are -1 and an
        // unknown start is 0, and the card hides the row of each.
        var data = new LicenseCardData(
            string.IsNullOrWhiteSpace(driverName) ? "PLAYER" : DriverHandle.NameOf(driverName), DriverHandle.TagOf(driverName),
            row is { level: > 0 } ? row.level : unknown, unknown, 0, isSelf: false);
        if (ContentRegistry.GetCarById(row?.car_id) is { } car) data.WithCar(car, RowCarPhoto.RequestFor(row!.car_snapshot, car, isOwn));
        Show(data, buttons: driverActions && !string.IsNullOrEmpty(profileId) ? DriverButtons(profileId, driverName, friend) : []);
        if (string.IsNullOrEmpty(profileId)) return;
        SupabaseBootstrap.Instance.FetchProfileCard(profileId, card =>
        {
            // With no card in the reply, the popup stays as it was opened.
            if (card != null) Fill(data, card, isOwn);
        });
    }

    static void Fill(LicenseCardData data, ProfileCard card, bool isOwn)
    {
        const int unknown = LicenseCardData.Unknown;
        // Without has_card the level from the board row survives, while distance and start date
        // become unknown. Kilometres turn into metres, 12 into 12000, and the long factor keeps
        // the product out of int range limits.
        data.Fill(DriverHandle.NameOf(card.handle), card.tag, card.has_card ? card.level : data.Level,
            card.has_card ? card.distance_km * 1000L : unknown, card.has_card ? card.since_unix : 0, OtherFacts(card));
        data.WithWornBadge(card.badge);
        // A car id that the registry doesn't know leaves the car from the board row in place.
        if (ContentRegistry.GetCarById(card.car_id) is { } car) data.WithCar(car, RowCarPhoto.RequestFor(card.snapshot, car, isOwn));
    }

    static string OtherFacts(ProfileCard card)
    {
        List<string> facts = [];
        // Zero stars and an elo of zero are still listed, but records must be above zero. If
        // nothing qualifies the joined text is empty, and the card hides its facts row.
        if (card is { has_card: true, career_stars: >= 0 }) facts.Add(Fact("STARS", $"{card.career_stars}"));
        if (card.elo >= 0) facts.Add(Fact("RANKED", RankedLadder.NameForElo(card.elo).ToUpperInvariant()));
        if (card.records > 0) facts.Add(Fact("RECORDS", $"{card.records}"));
        if (ContentRegistry.GetCarById(card.car_id) is { } car) facts.Add(Fact("CAR", car.DisplayName.ToUpperInvariant()));
        if (!string.IsNullOrEmpty(card.country_code))
            facts.Add(Fact("FROM", UserTextFont.Prepare(card.country_code.ToUpperInvariant())));
        return string.Join("   ", facts);
    }

    static IReadOnlyList<PopupButtonDefinition> DriverButtons(string id, string? name, bool friend)
    {
        PopupButtonDefinition first = friend
            ? new(LocalizationService.Get(LocKey.UiFriendsRemove, "REMOVE"), _ => FriendsScreenView.ConfirmRemoveFriend(id, name),
                style: PopupButtonStyle.Cancel)
            : new(LocalizationService.Get(LocKey.UiFriendsAddFriend, "ADD FRIEND"), _ => FriendsScreenView.AddDriver(id, name),
                style: PopupButtonStyle.Act);
        return
        [
            first,
            new(LocalizationService.Get("ui.friends.report", "REPORT"), _ => FriendsScreenView.OpenReport(id, name),
                style: PopupButtonStyle.Cancel),
            new(LocalizationService.Get(LocKey.UiFriendsBlock, "BLOCK"), _ =>
            {
                if (friend) FriendsScreenView.ConfirmBlockFriend(id, name);
                else FriendsScreenView.ConfirmBlockDriver(id, name, null);
            }, style: PopupButtonStyle.Cancel),
        ];
    }
}
