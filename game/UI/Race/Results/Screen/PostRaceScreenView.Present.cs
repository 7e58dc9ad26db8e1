/*
 * Turns a PostRaceResult into texts, colours, icons and visible rows. Present is the way in and
 * passes the result to one helper for each part of the screen. It can run again on a screen
 * already showing, as it does when a ranked search starts, so the helpers switch widgets off as
 * well as on. Movement and fading are left to the pose, and so is a counted hero figure while the
 * reveal runs.
 */
using Vantor.Race;
using Vantor.Replay;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Online;
using Vantor.UI.Widgets;

namespace Vantor.UI.Race;

/// <summary>The colours of the chip below the hero figure.</summary>
public record struct ChipTone(Color edge, Color text, Color fillTop, Color fillBottom)
{
    /// <summary>
    /// Takes the four colours as 0xRRGGBB, in the order of the record's own parameters.
    /// </summary>
    public static ChipTone Of(uint edge, uint text, uint fillTop, uint fillBottom) =>
        new(Color.FromRgb(edge), Color.FromRgb(text), Color.FromRgb(fillTop), Color.FromRgb(fillBottom));
}

// Writes a result into the widgets.
public sealed partial class PostRaceScreenView
{
    const float DeltaPad = 73f, DeltaMinWidth = 313f, DeltaMaxWidth = 600f, RoomForChip = 92f, ReasonHeight = 68f, ReasonStep = 30f;

    static readonly Color WinColor = Color.FromRgb(0x73FF99), LossColor = Color.FromRgb(0xFF5252);
    static readonly Color EmptyPip = new(0.54f, 0.59f, 0.68f, 0.28f), PipInk = new(0.01f, 0.09f, 0.16f);
    static readonly ChipTone goodTone = ChipTone.Of(0x59FFBF, 0x59FFBF, 0x0A3B2E, 0x082921);
    static readonly ChipTone badTone = ChipTone.Of(0xFF5252, 0xFF5252, 0x3B0A12, 0x29080D);
    static readonly ChipTone neutralTone = ChipTone.Of(0x59D9FF, 0xEEF6FB, 0x0A263B, 0x081C30);
    static readonly ChipTone hotTone = ChipTone.Of(0xFF5C8A, 0xFF5C8A, 0x3B0A22, 0x290818);

    [Authored] OpacityGroup sheet, verdictGroup, resultRow, deltaGroup, gateChip, worstCornerGroup, battleRowsGroup;
    [Authored] ArcadeText verdict;
    [Authored] Graphic scrim, verdictBand;
    [Authored] Text heroValue, heroCaption, deltaLabel, gateLabel, worstCornerLabel;
    [Authored] RankEmblem rankEmblem;
    [Authored] Node pipRow;
    [Authored] Graphic[] pips = [];
    [Authored] Image[] pipChecks = [];
    [Authored] Sprite pipStrapIcon, pipStrapBrokenIcon, pipBoxIcon, pipCheckSprite, retrySprite;
    [Authored] HologramPlate deltaChip;
    [Authored] float deltaGlow = 0.5f;
    [Authored] DriftBattleFinishRow[] battleRows = [];

    CountLabel heroCount;

    // Neither this nor the details lets anybody in before the menus are open.
    static bool ReplayOffered =>
        LastRaceReplayManager.PlayerReplaysEnabled && Navigator.AdmissionBlockReason(MenuNavigator.Replay, NavSource.User) == null
            && LastRaceReplayManager.HasReplayOfThisRun && StoryRaceContext.Active is not { IsWorkshopJob: true };

    static bool DetailsShown => !ComingSoonNotice.RunDetails;

    /// <summary>
    /// Capped at 99:59.999. The smaller size opens where the decimal point is replaced and is
    /// closed at the very end, so the text from FormatTime must hold exactly one point.
    /// </summary>
    public static string FormatHeroTime(float seconds) =>
        FormatTime(MathF.Min(seconds, 5999.999f)).Replace(".", "<size=63%>.", StringComparison.Ordinal) + "</size>";

    public void RefreshPublishRow()
    {
        publishRow.Node.Active = StageRecordPublish.HasPrompt;
        // The row can turn up while the others are locked, so it takes over their present state
        // instead of becoming pressable early.
        publishRow.Interactable = dockLive;
        publishPrompt.Value = LocalizationService.Get("ui.records.publish_prompt", "NEW BEST! POST IT?");
        publishLabel.Value = LocalizationService.Get("ui.records.publish", "PUBLISH");
        notNowLabel.Value = LocalizationService.Get("ui.popup.not_now", "NOT NOW");
    }

    /// <summary>
    /// Does not assign the result field, which the pose and the reveal's clock read. The caller has
    /// to keep that in step with what is passed here.
    /// </summary>
    internal void Present(PostRaceResult shown)
    {
        verdict.Text = shown.Verdict;
        // A loss comes first, whatever the tone says; a result that is neither a loss nor a win
        // stays white.
        verdict.Accent = shown.IsLoss ? LossColor : shown.Tone == VerdictTone.Win ? WinColor : Color.White;
        PresentHero(shown);
        PresentDelta(shown);
        PresentBattleRows(shown);
        PresentReasons(shown.LossReasons.Append(shown.WorstCorner), shown.Help);
        (gateChip.Node.Active, gateLabel.Value) = (shown.GateOpened != "", shown.GateOpened);

        (primaryLabel.Value, primaryButton.Interactable) = shown.Primary == ResultAction.PlayAgainRanked && RankedEntryFlow.IsSearching
            ? (LocalizationService.Get("ui.ranked.action.finding", "FINDING RACE..."), false)
            : (shown.PrimaryLabel, shown.PrimaryInteractable);
        (secondaryLabel.Value, secondaryButton.Node.Active) = (shown.SecondaryLabel, shown.Secondary != ResultAction.None);
        // While the other player is awaited it is the only button, and an Enter that hurries the results on would press it.
        secondaryButton.Guarded = shown.Secondary == ResultAction.Leave;
        ShowRetryIcon(primaryIcon, shown.Primary);
        ShowRetryIcon(secondaryIcon, shown.Secondary);
        linksRow.Node.Active = replayButton.Node.Active = ReplayOffered;
        detailsButton.Node.Active = DetailsShown;
        PlaceAboveWinnings();
    }

    // What was lost, and why, in at most two lines, and whether the next try is easier. They stand between the rewards and the links.
    void PresentReasons(IEnumerable<string> reasons, string help)
    {
        // The worst corner was appended last, so it appears only when there are fewer than two
        // different reasons before it. Empty texts are dropped before the two are taken and use up
        // no place.
        List<string> lines = [.. reasons.Where(static line => line != "").Distinct().Take(2)];
        // Added after the limit of two, so the group can reach three lines.
        if (help != "") lines.Add($"<color=#59D9FF>{help}</color>");
        worstCornerLabel.Value = string.Join('\n', lines);
        worstCornerGroup.Node.Active = lines.Count > 0;
        // One line gives 68, two 98 and three 128. With no lines the height is of no account, as
        // the group is hidden.
        worstCornerGroup.Node.Rect().Height = ReasonHeight + ReasonStep * (lines.Count - 1);
    }

    void ShowRetryIcon(Image icon, ResultAction action) =>
        (icon.Sprite, icon.Node.Active) = action == ResultAction.Retry ? (retrySprite, true) : (null, false);

    /// <summary>
    /// Pips and the text figure share one place, so exactly one of them is active. A counted number
    /// is written at once only outside the reveal; during it PoseFigures counts it up, and the
    /// settled pose writes the full value.
    /// </summary>
    void PresentHero(PostRaceResult shown)
    {
        pipRow.Active = shown.Hero == HeroKind.Pips;
        heroValue.Node.Active = !pipRow.Active;
        (heroCaption.Value, heroCaption.Node.Active) = (shown.HeroCaption, shown.HeroCaption != "");
        heroCount.Forget();
        heroValue.FixedFigures = shown.Hero == HeroKind.Count;
        if (shown.Hero == HeroKind.Pips) PaintPips(shown.PipsFilled, shown.PipsTotal, shown.Pips);
        else if (shown.Hero == HeroKind.Text) heroValue.Value = shown.HeroText;
        else if (shown.Hero == HeroKind.Time) heroValue.Value = FormatHeroTime(shown.HeroNumber);
        else if (!Revealing) heroCount.Write(shown.HeroNumber);

        rankEmblem.Node.Active = shown.ShowRankEmblem;
        // The rating comes from RankedContext and not from the result passed in, so that context
        // must be up to date by now.
        if (shown.ShowRankEmblem) rankEmblem.Show(RankedContext.DisplayedElo);
    }

    /// <summary>
    /// Goes through the pips that exist, so a total above their number is cut off. With 2 filled of
    /// 3, the first two take the player's colour, the third is faint and the rest are hidden.
    /// pipChecks must be at least as long as pips.
    /// </summary>
    void PaintPips(int filled, int total, PipIcon icon)
    {
        for (int i = 0; i < pips.Length; i++)
        {
            bool full = i < filled;
            (pips[i].Node.Active, pips[i].Color) = (i < total, full ? stage.YouColor : EmptyPip);
            // An empty pip with a check mark is merely pale, while an empty strap or box shows in
            // the colour of a loss.
            pipChecks[i].Color = full ? PipInk : icon == PipIcon.Check ? EmptyPip.WithAlpha(0.6f) : LossColor;
            pipChecks[i].Sprite = icon switch
            {
                PipIcon.Strap => full ? pipStrapIcon : pipStrapBrokenIcon,
                PipIcon.Box => pipBoxIcon,
                _ => pipCheckSprite,
            };
        }
    }

    void PresentDelta(PostRaceResult shown)
    {
        deltaGroup.Node.Active = shown.HasDelta;
        // The old text and colours may stay on the chip, since the hidden group does not show them
        // and the next delta overwrites them.
        if (!shown.HasDelta) return;

        ChipTone tone = shown.DeltaTone switch
        {
            DeltaTone.Good => goodTone,
            DeltaTone.Bad => badTone,
            DeltaTone.Hot => hotTone,
            _ => neutralTone,
        };
        float seconds = shown.DeltaSeconds;
        // NaN marks a delta that is words and not a time. Otherwise the sign is written by hand
        // before the absolute value: -0.25 reads -0.250 and zero reads +0.000. The invariant
        // format keeps the decimal point in every language.
        deltaLabel.Value = float.IsNaN(seconds)
            ? shown.Delta
            : FormattableString.Invariant($"{(seconds < 0f ? '-' : '+')}{MathF.Abs(seconds):0.000}<size=65%> SEC</size>");
        deltaLabel.Color = tone.text;
        deltaChip.SetEdge(tone.edge, deltaGlow);
        deltaChip.SetGradient(tone.fillTop, tone.fillBottom, 0f);
        // Measured after the label has its new text. A preferred width of 200 makes 273 and is
        // raised to 313; one of 300 gives 373.
        deltaChip.Rect.Width = Maths.Clamp(deltaLabel.PreferredWidth + DeltaPad, DeltaMinWidth, DeltaMaxWidth);
    }

    void PresentBattleRows(PostRaceResult shown)
    {
        battleRowsGroup.Node.Active = shown.BattleRows.Count > 0;
        // Runs over the row widgets and not the data: spare rows are hidden, and data beyond the
        // last widget is not shown.
        for (int i = 0; i < battleRows.Length; i++)
        {
            battleRows[i].Node.Active = i < shown.BattleRows.Count;
            if (i < shown.BattleRows.Count) battleRows[i].Set(shown.BattleRows[i], shown.BattleRivalName);
        }
    }
}
