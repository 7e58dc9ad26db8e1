/*
 * Holds the frame of the settings popup: its tabs, its height, and the events that it listens to.
 * OnBound gathers the rows by tab, lets each part of the class bind its own, opens the first tab
 * and subscribes. SelectSection shows the rows of one tab and works out their height; OnLateFrame
 * then moves the panel towards that height frame by frame. OnDisable saves the radio's preferences
 * and takes off the handlers, including the one that BindCloud adds.
 */
using Vantor.App;
using Vantor.Audio;
using Vantor.Online;
using Vantor.UI.Framework;
using Vantor.UI.Popups;

namespace Vantor.UI.FrontEnd;

/// <summary>The settings: three tabs of rows. Every tap and slide takes effect at once and is kept.</summary>
public sealed partial class SettingsMenuContentView : PopupContentView
{
    const int SectionCount = 3;

    /// <summary>
    /// One colour for each tab, in the order of tabs, tabLabels, tabMarks and sectionRows, which
    /// share one index.
    /// </summary>
    static readonly Color[] SectionColors = [new(0.7f, 0.48f, 1f), new(0.18f, 0.82f, 1f), new(0.34f, 0.88f, 0.57f)];
    static readonly Color OtherTabColor = Color.White.WithAlpha(0.58f);

    [Authored] Button[] tabs = [];
    [Authored] Text[] tabLabels = [];
    [Authored] Node[] tabMarks = [];
    [Authored] Button closeButton;
    [Authored] ColumnLayout rowsRoot;

    SettingsRow[][] sectionRows;
    int shownSection;
    /// <summary>
    /// rowsHeight is what the open tab needs, and shownHeight is what the panel has now. They
    /// differ only while it is moving.
    /// </summary>
    float rowsHeight, shownHeight;

    public override bool SupportsInput => false;
    /// <summary>
    /// The offset is taken away to add the space around the rows: with 500 of rows and an offset of
    /// -120, the panel is 620 high.
    /// </summary>
    public override Vector2 PreferredPanelSize => base.PreferredPanelSize.WithY(shownHeight - rowsRoot.Rect.SizeOffset.Y);
    public override bool Grows => shownHeight != rowsHeight;

    protected override void OnBound()
    {
        sectionRows =
        [
            [musicRow, effectsRow, cornerNotesRow, hapticsRow, discordRow],
            [qualityRow, renderScaleRow, frameRateRow, vhsRow],
            [analyticsRow, friendRequestsRow, redeemCodeRow, creditsRow, legalRow, tutorialRow, cloudRow, accountRow],
        ];
        // Foreach gives each lambda a section of its own. The variable of a for loop would be
        // shared, and every tab would ask for section 3, which doesn't exist.
        foreach (int section in Enumerable.Range(0, SectionCount))
        {
            tabLabels[section].Value = TabTitle(section);
            ScreenBehaviour.BindButton(tabs[section], () => SelectSection(section));
        }
        ScreenBehaviour.BindButton(closeButton, () => PopupService.Instance.CloseTop());
        BindGeneral();
        BindGraphics();
        BindAccount();
        BindCloud();
        // Makes no sound, as shownSection is already 0. FitPanel then takes the height at once, so
        // the popup doesn't open while still growing.
        SelectSection(0);
        FitPanel(rowsHeight);
        GraphicsProfileController.Changed += OnGraphicsChanged;
        OnlineStatus.Changed += OnOnlineStatusChanged;
        LocalPlayerProfile.Changed += RefreshAccount;
    }

    protected override void OnLateFrame()
    {
        if (Grows) FitPanel(MenuMotion.Grow(shownHeight, rowsHeight));
    }

    protected override void OnDisable()
    {
        RadioController.Instance?.SavePreferences();    // it only remembers the slider until then
        GraphicsProfileController.Changed -= OnGraphicsChanged;
        OnlineStatus.Changed -= OnOnlineStatusChanged;
        CloudSyncRuntime.StatusChanged -= RefreshCloud;
        LocalPlayerProfile.Changed -= RefreshAccount;
    }

    static string Text(string key, string english) => LocalizationService.Get(key, english);

    static string TabTitle(int index) => index switch
    {
        0 => Text("ui.settings.tab.general", "GENERAL"),
        1 => Text("ui.settings.tab.graphics", "GRAPHICS"),
        _ => Text(LocKey.UiSettingsTabAccount, "ACCOUNT"),
    };

    static string Percent(float value) =>
        LocalizationService.Format(LocKey.UiSettingsValuePercent, "{percent}%",
            new { percent = LocaleFormatting.Integer(Maths.RoundToInt(value)) });

    static string OnOff(bool on) => on ? Text(LocKey.UiSettingsValueOn, "ON") : Text(LocKey.UiSettingsValueOff, "OFF");

    void SelectSection(int section)
    {
        // The cue follows the direction on the tab bar, and the open tab makes no sound when
        // tapped again.
        if (section != shownSection) UIAudio.Play(section > shownSection ? UICue.TabRight : UICue.TabLeft);
        shownSection = section;
        for (int index = 0; index < SectionCount; index++)
        {
            bool chosen = index == section;
            foreach (SettingsRow row in sectionRows[index]) row.Node.Active = chosen;
            (tabLabels[index].Color, tabMarks[index].Active) = (chosen ? SectionColors[index] : OtherTabColor, chosen);
        }
        // Must follow the loop, which switches on every row of the chosen tab, and come before the
        // sum, which counts only active rows.
        if (!WebLinks.IsSet(DiscordInviteUrl)) discordRow.Node.Active = false;
        // Each row brings one spacing with it, the last one too: five rows of 60 with a spacing of
        // 8 need 340, and four need 272.
        rowsHeight = sectionRows[section].Where(row => row.Node.Active).Sum(row => row.Node.Rect().Height + rowsRoot.Spacing);
    }

    // The panel shrinks from below, so that the tabs stay under the pointer.
    void FitPanel(float height)
    {
        // Must be set first, as PreferredPanelSize reads it, both for the refit and for the
        // position below.
        shownHeight = height;
        RequestRefit();
        // Moves the panel up by half of what it has lost. If the base height is 700 and 500 is
        // needed, it goes up by 100, and its top edge stays at 350 above the middle.
        Node.FindInParents<PopupBodyView>()!.Panel.Position = new Vector2(0f, (base.PreferredPanelSize.Y - PreferredPanelSize.Y) / 2f);
    }
}
