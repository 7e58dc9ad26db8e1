/*
 * Opens the player's own licence card and the popups it leads to, and holds the helpers that the
 * other cards share. ShowSelf gathers name, level, badge and car into a LicenseCardData and shows
 * it; the name, badge and stats actions close that card before they open the next popup. Open is
 * the common route: it loads the content template and passes the request to the popup service, or
 * returns null if either is missing. Back in the badge picker calls ShowSelf again, which reads
 * all values afresh.
 */
using Vantor.App;
using Vantor.Car.Preview;
using Vantor.Story;
using Vantor.UI.Framework;

namespace Vantor.UI.Popups;

/// <summary>Opens a driver's licence card: the player's own, which leads on to name, badges and stats, or anyone else's.</summary>
public static partial class LicenseCardPopup
{
    const string CardContentPath = "UI/Menu/Popups/LicenseCardContent";
    const string StatsSoonLabel = "Stats\n<size=55%>Coming soon</size>";
    const int NameLimit = LocalPlayerProfile.MaxNameLength;

    public static void ShowSelf()
    {
        PopupService popups = PopupService.Instance;
        // Declared before the actions because they are created before the popup exists. They read
        // the variable when pressed, after Show has assigned it.
        PopupHandle? card = null;
        Action Leaving(Action<PopupService> next) => () =>
        {
            card?.Close();
            next(popups);
        };

        // A negative distance would count as unknown and hide its row, so it is raised to zero
        // here.
        var data = new LicenseCardData(LocalPlayerProfile.DisplayName, LocalPlayerProfile.Tag, StoryEconomy.Level,
            Math.Max(PlayerStats.Data.distanceMeters, 0), LocalPlayerProfile.Profile.startedUnixSeconds, isSelf: true,
            Leaving(OpenNameEditor)).WithFacts(SelfFacts());
        // Must come before Worn is read, so that the card sees whatever the refresh changes.
        ProfileBadges.RefreshEarned();
        data.WithWornBadge(ProfileBadges.Worn, Leaving(OpenBadges));
        // An empty garage falls back to the selected car. If that is null too, no car is set and
        // the card shows its silhouette.
        if ((CarInventory.Count > 0 ? CarInventory.ActiveCarDefinition : SelectionState.SelectedCar) is { } car)
            data.WithCar(car, CarPreviewRequest.ForLocalSetup(car));

        bool held = ComingSoonNotice.Stats;
        // The default button, 1, is Close. Stats doesn't close the popup by itself, because
        // Leaving closes the card and then opens the page.
        card = Show(data, defaultButton: 1,
            new PopupButtonDefinition(
                held ? StatsSoonLabel : "Stats", _ => Leaving(OpenStats)(), closesPopup: false, style: PopupButtonStyle.Cancel),
            new PopupButtonDefinition("Close", style: PopupButtonStyle.Act));
        // Index 0 is the Stats button in the list above, and the call needs the handle that Show
        // returned.
        if (held) card?.SetButton(0, StatsSoonLabel, false);
    }

    public static PopupHandle? Show(LicenseCardData data, int defaultButton = 0, params IReadOnlyList<PopupButtonDefinition> buttons) =>
        Open("[LicenseCard]", CardContentPath, "Profile", "", data, buttons, defaultButton: defaultButton);

    /// <summary>
    /// Save Name leaves the popup open, since SaveName closes it only once the name is accepted; a
    /// refused name stays in the field beside its error.
    /// </summary>
    public static void OpenNameEditor(PopupService popups) => popups?.Show(new PopupRequest(
        "Change Driver Name", "Use 3-16 letters, numbers or underscores. Start with a letter.",
        [
            new PopupButtonDefinition("Cancel", validatesInput: false, style: PopupButtonStyle.Cancel),
            new PopupButtonDefinition("Save Name", SaveName, closesPopup: false, style: PopupButtonStyle.Act),
        ],
        new PopupInputDefinition("DRIVER NAME", LocalPlayerProfile.DisplayName, NameLimit, LocalPlayerProfile.ValidateDisplayName),
        defaultButtonIndex: 1));

    public static void OpenBadges(PopupService popups)
    {
        ProfileBadges.RefreshEarned();
        // The callback refers to data, so the variable has to exist before the object that
        // receives the callback.
        BadgePickerData? data = null;
        data = new BadgePickerData(ProfileBadges.Held, ProfileBadges.Worn, code =>
        {
            // Held and Worn are read again after a successful change, so the open picker shows the
            // new state; a refused one leaves it alone.
            if (ProfileBadges.Wear(code)) data!.Set(ProfileBadges.Held, ProfileBadges.Worn);
        });
        Open("[Badges]", BadgePickerContent.ContentPath, "Badges", "", data,
            [new PopupButtonDefinition("Back", _ => ShowSelf(), style: PopupButtonStyle.Cancel)], backButton: 0);
    }

    static PopupHandle? Open(
        string component, string contentPath, string title, string message, object? payload, IReadOnlyList<PopupButtonDefinition> buttons,
        int? backButton = null, int defaultButton = 0)
    {
        // A missing popup service gives null without a log entry, while a missing template is
        // logged under the caller's component name.
        if (PopupService.Instance is not { } popups) return null;
        if (Assets.Load<Template>(contentPath) is { } content)
        {
            return popups.Show(new PopupRequest(title, message, buttons, contentPrefab: content, defaultButtonIndex: defaultButton, payload: payload)
            {
                BackButtonIndex = backButton,
            });
        }
        Log.Error($"{component} The template {contentPath} is missing.");
        return null;
    }

    static void SaveName(PopupActionContext popup)
    {
        if (!LocalPlayerProfile.TrySetDisplayName(popup.InputValue, out string error))
        {
            popup.SetError(error);
            return;
        }
        // Reached only with an accepted name. The event carries the name read back from the
        // profile, not the raw input.
        OnboardingStateMachine.NotifyDriverNameSaved();
        TutorialEventBus.Publish("onboarding.driver_name_saved", LocalPlayerProfile.DisplayName);
        popup.Close();
    }

    /// <summary>
    /// The nobr tag keeps a label and its value on one line when the facts wrap.
    /// </summary>
    static string Fact(string label, string value) => $"<nobr><color=#7F91A8>{label}</color> {value}</nobr>";

    static string SelfFacts()
    {
        string stars = Fact("STARS", $"{CareerStars.Total}");
        return ContentRegistry.GetCarById(PlayerStats.FavouriteCar?.carId) is { } favourite
            ? $"{stars}   {Fact("FAVOURITE CAR", favourite.DisplayName.ToUpperInvariant())}"
            : stars;
    }
}
