/*
 * Fills in the ranked licence for each state it can be in. Present chooses between the rated and
 * unrated looks from a fetched or cached status, while ShowOffline and ShowLoading stand in when
 * there is none. ShowUnrated, ShowOffline and ShowLoading first call HideRank to clear what
 * ShowRated left, then write header and start button through SetHeader and SetStart. The state
 * also decides canStartRanked, which tells a press of the start button whether to seek a rival or
 * to ask for the status again.
 */
using Vantor.Online;
using Vantor.Rendering;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;
using static Vantor.Localization.LocalizationService;

namespace Vantor.UI.Online;

// How the licence looks offline, while it loads, before the qualifier and with a rating.
public sealed partial class RankedScreenView
{
    /// <summary>
    /// Least share of the progress bar that is filled, so a rating at the very bottom of its tier
    /// (progress 0) still shows a sliver of 0.03.
    /// </summary>
    const float LeastProgress = 0.03f;

    [Authored] RankBadgeCatalog rankBadges;
    [Authored] Image rankBadge, rankFrame;
    [Authored] Y2KHologramGraphic rankHologram;
    [Authored] Sprite[] divisionFrames = [];
    [Authored] Color unratedBadgeColor = new(0.55f, 0.65f, 0.75f, 0.28f), plainDivisionColor = MenuStyle.Muted;
    [Authored] Text speciesLabel, divisionLabel, nextLabel, rangeMinLabel, rangeMaxLabel, note;
    [Authored] Image stateSign;
    [Authored] Sprite offlineSign, busySign;
    [Authored] Glow divisionGlow;
    [Authored] ArcadeText repLabel;
    [Authored] Node recordChips, progressRoot;
    [Authored] Text[] recordLabels = [];
    [Authored] Graphic progressFill;

    void Present(RankedStatus status)
    {
        if (status.qualified) ShowRated(status);
        else ShowUnrated();
        // Any status, rated or not, lets a press of the button go on to the search. ShowOffline
        // takes this back.
        canStartRanked = true;
        SetRoutes(status.route_ids);
        // Must come after ShowRated or ShowUnrated, since both enable the button. A cached status
        // can be shown without a connection, and then the licence stays visible but the button is
        // off.
        if (!OnlineStatus.IsOnline) SetStart(Get("ui.ranked.action.offline", "OFFLINE"), false);
    }

    void ShowOffline()
    {
        (string words, string trouble, string action) = OnlineStatus.UpdateRequired
            ? (Get("ui.update.to_play", "Update to play online."), Get(LocKey.UiUpdateBand, "UPDATE GAME"), Get(LocKey.UiUpdateButton, "UPDATE"))
            : ("Your license shows up when you're back online.", Get("ui.ranked.status.no_connection", "NO CONNECTION"),
                Get("ui.ranked.action.retry", "TRY AGAIN"));
        HideRank(offlineSign, words);
        SetHeader(Get("ui.ranked.status.offline", "RANKED OFFLINE"), trouble, null);
        SetStart(action, true);
        // The button stays enabled, but with this false StartRanked only refreshes the status and
        // begins no search.
        canStartRanked = false;
    }

    void ShowLoading()
    {
        // The empty text leaves only the busy sign. canStartRanked keeps its value, as the button
        // is disabled below and cannot be pressed.
        HideRank(busySign, "");
        SetHeader(Get("ui.ranked.status.license", "RANKED LICENSE"), Get("ui.ranked.status.connecting", "CONNECTING..."), null);
        SetStart(Get("ui.ranked.action.wait", "PLEASE WAIT"), false);
    }

    void ShowUnrated()
    {
        HideRank(null, Get(LocKey.UiRankedscreenLabelQualifierNote,
            "One run against a recorded rival sets your first rating. Nothing is at stake in it."));
        // Has to follow HideRank, which switches the frame off; SetFrame switches it on again. The
        // lowest tier serves as a tinted placeholder, not as the player's rank.
        SetFrame(RankedLadder.At(0), unratedBadgeColor);
        rankHologram.Enabled = false;
        (rankBadge.Sprite, rankBadge.Color) = (rankBadges.ArtFor(RankedLadder.At(0)), unratedBadgeColor);
        SetHeader(Get("ui.ranked.status.unrated", "UNRATED"), Get("ui.ranked.status.one_qualifier", "ONE QUALIFIER"), null);
        SetStart(Get("ui.ranked.action.qualify", "QUALIFY"), true);
    }

    void ShowRated(RankedStatus status)
    {
        RankedLadder.Tier tier = RankedLadder.ForElo(status.elo);
        // Null when the catalog has no colour for the tier. The header then gets no glow, and the
        // bar and next label fall back to white.
        Color? known = rankBadges.TryGetColor(tier, out Color species) ? species : null;
        SetFrame(tier, Color.White);
        RankArt.Show(rankBadge, rankHologram, rankBadges, tier);
        SetHeader(tier.Species.ToUpperInvariant(), tier.Division.ToUpperInvariant(), known);
        (repLabel.Node.Active, recordChips.Active, progressRoot.Active) = (true, true, true);
        (note.Value, stateSign.Node.Active) = ("", false);
        repLabel.Text = RankedContext.Rep(status.elo);
        recordLabels[0].Value = Format("ui.ranked.record.wins", "{wins} W", new { wins = LocaleFormatting.Integer(status.wins) });
        recordLabels[1].Value = Format("ui.ranked.record.losses", "{losses} L", new { losses = LocaleFormatting.Integer(status.losses) });
        recordLabels[2].Value = status.matches_played == 1 ? Get("ui.ranked.record.one_race", "1 RACE")
            : Format("ui.ranked.record.races", "{races} RACES", new { races = LocaleFormatting.Integer(status.matches_played) });
        // Progress 0.5 fills half the bar, and 0.01 is raised to 0.03.
        BarFill.SetShare(progressFill, Math.Max(tier.Progress(status.elo), LeastProgress));
        progressFill.Color = known ?? Color.White;
        (rangeMinLabel.Value, rangeMaxLabel.Value) = (LocaleFormatting.Integer(tier.MinimumElo), LocaleFormatting.Integer(tier.MaximumElo));
        nextLabel.Value = RankPanel.WayOn(tier, status.elo, known ?? Color.White);
        SetStart(Get("ui.ranked.action.find_rival", "FIND RIVAL"), true);
    }

    void HideRank(Sprite? sign, string words)
    {
        // Undone by SetFrame for the frame and by ShowRated for the rest. A null sign hides the
        // sign's node altogether, so the words stand alone.
        rankFrame.Node.Active = false;
        (repLabel.Node.Active, recordChips.Active, progressRoot.Active) = (false, false, false);
        (stateSign.Sprite, stateSign.Node.Active, note.Value) = (sign, sign != null, words);
    }

    // The species breaks out of its division's frame.
    void SetFrame(RankedLadder.Tier tier, Color tint)
    {
        // divisionFrames needs an entry for each DivisionIndex the ladder can give, or the lookup
        // below throws.
        rankFrame.Node.Active = true;
        (rankFrame.Sprite, rankFrame.Color) = (divisionFrames[tier.DivisionIndex], tint);
    }

    void SetHeader(string species, string division, Color? glow)
    {
        (speciesLabel.Value, divisionLabel.Value) = (species, division);
        // With a glow the letters turn white and the colour goes into the glow; without one they
        // take the plain division colour.
        divisionLabel.Color = glow == null ? plainDivisionColor : Color.White;
        divisionGlow.Enabled = glow != null;
        // Only the hue changes: the glow keeps the alpha it already has.
        if (glow is { } color) divisionGlow.Color = color.WithAlpha(divisionGlow.Color.A);
    }
}
