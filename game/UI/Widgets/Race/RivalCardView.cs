/*
 * Shows a rival whose versions can be leafed through on the card. Show stores the rival and the
 * version to display, fits the pool of chips to the versions, and lets ShowVersion draw what
 * depends on the version. A chip only changes the version on display; the card's own button
 * reports that version to the owner. Bind once, and call Show with a rival of at least one version
 * before a tap can arrive.
 */
using Vantor.Audio;
using Vantor.Story;
using Vantor.UI.Framework;

namespace Vantor.UI.Widgets;

/// <summary>A beaten rival, with a chip for each version of him met so far. A tap picks the version shown.</summary>
public sealed class RivalCardView : Component
{
    [Authored] Button button;
    [Authored] Graphic rim, fill, rule, artBack;
    [Authored] Text carLabel, nameLabel;
    [Authored] SetupOptionView portrait;
    [Authored] Node chipRow;
    [Authored] Template chipTemplate;
    [Authored] Color onRim = MenuStyle.Accent, offRim = new(0.29f, 0.38f, 0.47f);
    [Authored] Color onFill = new(0.13f, 0.32f, 0.44f), offFill = new(0.05f, 0.13f, 0.21f);
    [Authored] Color onBack = new(0.14f, 0.36f, 0.5f, 0.95f), offBack = new(0.16f, 0.26f, 0.38f, 0.9f);
    [Authored] Color onRule = MenuStyle.Accent, offRule = new(0.43f, 0.55f, 0.65f);
    [Authored] Color[] tierColors = [MenuStyle.Go, MenuStyle.Accent, new(1f, 0.72f, 0.3f), new(1f, 0.36f, 0.66f)];

    readonly List<ChoiceChip> chips = [];
    BeatenRivals.Rival rival;
    int version;

    /// <summary>
    /// Reads the fields at the tap rather than at binding, so one handler serves whichever rival
    /// and version the card shows by then.
    /// </summary>
    public void Bind(Action<BotDriverDefinition> picked) => button.Clicked += () => picked?.Invoke(rival.Versions[version]);

    public void Show(BeatenRivals.Rival shown, BotDriverDefinition chosen)
    {
        // If the chosen driver is not among the versions, the index is -1: the card looks unchosen
        // and opens on version 0.
        int index = shown.Versions.IndexOf(chosen);
        (rival, version, Node.Active) = (shown, Math.Max(index, 0), true);
        button.Chosen = index >= 0;
        (rim.Color, fill.Color, artBack.Color, rule.Color) =
            index >= 0 ? (onRim, onFill, onBack, onRule) : (offRim, offFill, offBack, offRule);
        nameLabel.Value = string.IsNullOrEmpty(rival.Name) ? "-" : rival.Name.ToUpperInvariant();
        // Fit binds only the chips it creates, so reused ones keep a single handler.
        chips.Fit(rival.Versions.Count, chipTemplate, chipRow, chip => chip.Bind(OnChip));
        ShowVersion();
    }

    public void Clear() => (rival, Node.Active) = (null!, false);

    void OnChip(ChoiceChip chip)
    {
        // A tap on the version already shown is ignored, without a sound.
        if (rival == null || chip.Value is not int index || index == version) return;
        version = index;
        UIAudio.Play(UICue.Press);
        ShowVersion();
    }

    void ShowVersion()
    {
        BotDriverDefinition driver = rival.Versions[version];
        // The first version's portrait is preferred for all of them; the shown version's own is
        // the fallback.
        portrait.ShowPortrait(DriverArtwork.Portrait(rival.Versions[0]) ?? DriverArtwork.Portrait(driver));
        carLabel.Value = driver.PreferredCar?.DisplayName.ToUpperInvariant() ?? "";
        for (int i = 0; i < rival.Versions.Count; i++)
        {
            string tier = BeatenRivals.Tier(rival.Versions[i]);
            // OnChip reads this index back to learn which version was tapped.
            chips[i].Value = i;
            chips[i].SetLabel(tier);
            chips[i].SetOnColor(TierColor(tier));
            chips[i].SetOn(i == version);
        }
    }

    Color TierColor(string tier)
    {
        // Any other tier takes the fourth colour, and a palette too short for its index falls back
        // to onRim.
        int index = tier switch { "ROOKIE" => 0, "INTERMEDIATE" => 1, "EXPERT" => 2, _ => 3 };
        return index < tierColors.Length ? tierColors[index] : onRim;
    }
}
