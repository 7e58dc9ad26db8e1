/*
 * Fills the ranked card from RankedContext, on enabling and at each of its changes. Refresh
 * chooses between ShowRated, which looks up the clamped elo on the ladder, and ShowUnrated, which
 * puts placeholders in the same labels. Both paint through Tint, which remembers the authored
 * colours, so the panel can switch between the two states in either direction.
 */
using Vantor.Rendering;

namespace Vantor.UI.Widgets;

/// <summary>
/// The player's place on the ranked ladder and the way to the next tier. It keeps itself current; every part is optional.
/// </summary>
public sealed class RankPanel : Component
{
    static readonly Color SilhouetteColor = new(0.62f, 0.7f, 0.78f, 0.55f);

    [Authored(Optional = true)] RankBadgeCatalog rankBadges;
    [Authored(Optional = true)] Graphic plate, progressFill;
    [Authored(Optional = true)] Image badge;
    [Authored(Optional = true)] Y2KHologramGraphic badgeHologram;
    [Authored(Optional = true)] Text speciesName, divisionName, repValue, repToNext, nextLabel, tierMinimum, tierMaximum;
    [Authored(Optional = true)] Glow divisionShadow;
    [Authored] bool unratedSilhouette, tintBar;

    (Color Plate, Color Shadow, Color Bar)? authoredColors;

    public void Refresh()
    {
        if (RankedContext.IsQualified) ShowRated(RankedLadder.ClampElo(RankedContext.DisplayedElo));
        else ShowUnrated();
    }

    protected override void OnEnable()
    {
        RankedContext.Changed += Refresh;
        Refresh();
    }

    protected override void OnDisable() => RankedContext.Changed -= Refresh;

    static void SetText(Text label, string value)
    {
        // An empty value hides the label's node, and the next other value shows it again;
        // ShowUnrated removes the tier's limits that way.
        if (label != null) (label.Value, label.Node.Active) = (value, value != "");
    }

    internal static string WayOn(RankedLadder.Tier tier, int elo, Color color)
    {
        // Must come first: the last tier has no successor for At(tier.Index + 1) below.
        if (tier.IsFinal)
        {
            return LocalizationService.Format(LocKey.UiRankedDescriptionSummit, "You reached the {rep} summit: {tier}.",
                new { rep = RankedContext.Rep(RankedLadder.MaximumElo), tier = tier.Name.ToUpperInvariant() });
        }
        // The hash is trimmed and put back so that the tag has just one, whether or not ToHexRgb
        // gives it.
        string rep = $"<color=#{color.ToHexRgb().TrimStart('#')}>{LocaleFormatting.Integer(RankedLadder.EloToNextTier(elo))} REP</color>";
        return LocalizationService.Format(LocKey.UiRankedLabelNext, "{rep}  TO {tier}",
            new { rep, tier = RankedLadder.At(tier.Index + 1).Name.ToUpperInvariant() });
    }

    void ShowRated(int elo)
    {
        RankedLadder.Tier tier = RankedLadder.ForElo(elo);
        // Null where the catalogue is missing or has no colour; Tint then falls back to the
        // authored colours, and the number in the next label to white.
        Color? species = rankBadges != null && rankBadges.TryGetColor(tier, out Color color) ? color : null;
        bool maxed = elo >= RankedLadder.MaximumElo;
        SetText(speciesName, tier.Species.ToUpperInvariant());
        SetText(divisionName, tier.Division.ToUpperInvariant());
        SetText(repValue, RankedContext.Rep(elo));
        RankArt.Show(badge, badgeHologram, rankBadges, tier);
        Tint(species);
        // At the ladder's top the bar is full and no distance is shown. Otherwise, in a tier that
        // ends at 400, an elo of 350 would give +50.
        BarFill.SetShare(progressFill, maxed ? 1f : tier.Progress(elo), hideWhenEmpty: true);
        SetText(repToNext, maxed ? "MAXED" : $"+{tier.MaximumElo - elo}");
        SetText(nextLabel, WayOn(tier, elo, species ?? Color.White));
        SetText(tierMinimum, LocaleFormatting.Integer(tier.MinimumElo));
        SetText(tierMaximum, LocaleFormatting.Integer(tier.MaximumElo));
    }

    void ShowUnrated()
    {
        RankedLadder.Tier first = RankedLadder.At(0);
        SetText(speciesName, "UNRATED");
        SetText(divisionName, "RUN A QUALIFIER");
        SetText(repValue, "- REP");
        // Without a catalogue RankArt hides the image, so the silhouette appears just where it is
        // asked for.
        RankArt.Show(badge, badgeHologram, unratedSilhouette ? rankBadges : null, first);
        // Has to follow RankArt.Show, which sets the image's colour itself.
        badge?.Color = SilhouetteColor;
        Tint(null);
        BarFill.SetShare(progressFill, 0f, hideWhenEmpty: true);
        SetText(repToNext, $"+{first.MaximumElo} TO RANK");
        SetText(nextLabel, LocalizationService.Get(LocKey.UiRankedStatusOneQualifier, "ONE QUALIFIER"));
        SetText(tierMinimum, "");
        SetText(tierMaximum, "");
    }

    void Tint(Color? species)
    {
        // Read once, before the first write below; read later, they could be a species' colours.
        var authored = authoredColors ??=
            (plate?.Color ?? Color.White, divisionShadow?.Color ?? Color.White, progressFill?.Color ?? Color.White);
        plate?.Color = species ?? authored.Plate;
        divisionShadow?.Color = species?.WithAlpha(authored.Shadow.A) ?? authored.Shadow;
        if (tintBar) progressFill?.Color = species ?? authored.Bar;
    }
}
