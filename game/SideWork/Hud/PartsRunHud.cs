/*
 * Shows the objective, distance, cargo icons, risk cue and skip hint of a run. The setters can be
 * called again and again: distance, count and risk are compared with what was last shown, and the
 * widgets are touched only on a change. ShowObjective and HideAll start afresh through Forget,
 * which drops those remembered values, so a new objective must be shown before its distance and
 * counts are set.
 */
using Vantor.UI.Animation;
using Vantor.UI.Hud;

namespace Vantor.Story;

/// <summary>What a workshop run adds to the racing HUD: where to go, how the load is, and the way to skip what drives itself.</summary>
public sealed partial class PartsRunHud : Component
{
    public const string HudPath = "UI/Menu/Overlays/PartsRunHud";

    /// <summary>
    /// SetDistance never yields a negative number, so Nothing cannot equal a real distance and the
    /// first one after Forget is always written.
    /// </summary>
    const int Nothing = int.MinValue, MostMetres = 999;
    const float SkipFillStep = 0.004f;

    static readonly Color HealthGood = new(1f, 1f, 1f), HealthWorn = new(1f, 0.78f, 0.25f), HealthLow = new(1f, 0.36f, 0.28f);
    static readonly Color CargoHeld = new(0.933f, 0.965f, 0.984f), CargoLost = new(1f, 0.322f, 0.322f);
    static readonly Color CargoGone = CargoLost.WithAlpha(0.42f);

    [Authored] Node objectiveRoot;
    [Authored] Text objectiveLabel, distanceLabel;
    [Authored] Node cargoChip;
    [Authored] Image[] cargoIcons = [];
    [Authored] Sprite strapIcon, strapBrokenIcon, boxIcon;
    [Authored] Text riskLabel;
    [Authored] ShownFade skipHint;
    [Authored] Image skipHoldFill;

    int shownMetres = Nothing;
    (int Held, int Total, bool Straps)? shownCount;
    string? shownRisk;

    public void HideAll()
    {
        objectiveRoot.Active = skipHint.Node.Active = resultRoot.Active = false;
        SetBarsShown(false);
        Forget();
    }

    public void ShowObjective(string objective, bool showCargo)
    {
        (resultRoot.Active, objectiveRoot.Active, cargoChip.Active) = (false, true, showCargo);
        (objectiveLabel.Value, distanceLabel.Value) = (objective, "");
        Forget();
    }

    public void SetDistance(float metres)
    {
        // A distance that is not finite, or is below zero, reads as 0. Up to 999 it is shown in
        // metres; 1200 becomes 1.2 KM.
        int whole = float.IsFinite(metres) ? Math.Max(Maths.RoundToInt(metres), 0) : 0;
        if (whole == shownMetres) return;
        shownMetres = whole;
        if (whole <= MostMetres) HudText.ShowInt(distanceLabel, whole, " M");
        else HudText.ShowFixed(distanceLabel, "", whole / 1000f, decimals: 1, " KM");
    }

    public void SetRisk(string? cue)
    {
        if (cue == shownRisk) return;
        shownRisk = cue;
        riskLabel.Node.Get<ShownFade>()!.SetShown(cue != null);
        // The old words stay in the label when the cue goes, so that they can still be read while
        // it fades out.
        if (cue != null) riskLabel.Value = cue;
    }

    public void SetBoxCount(int total) => SetCount(total, total, strapIcons: false);

    public void SetStrapCount(int intact, int total) => SetCount(intact, total, strapIcons: true);

    public void SetBox(int index, float health01, bool gone)
    {
        // The cast turns a negative index into a huge one, so this one test catches both ends.
        if ((uint)index >= cargoIcons.Length) return;
        cargoIcons[index].Tint = gone ? CargoGone : health01 > 0.6f ? CargoHeld : health01 > 0.3f ? HealthWorn : HealthLow;
    }

    public void SetSkipHint(bool shown)
    {
        skipHint.SetShown(shown);
        if (shown) SetSkipProgress(0f);
    }

    public void SetSkipProgress(float progress)
    {
        // The comparison is with the fill on the screen, so progress in smaller steps adds up
        // until it is drawn.
        if (MathF.Abs(skipHoldFill.FillAmount - progress) >= SkipFillStep) skipHoldFill.FillAmount = progress;
    }

    void SetCount(int held, int total, bool strapIcons)
    {
        // An unchanged count must stop here: the loop below would overwrite the tints that SetBox
        // gave to worn or lost boxes.
        if (shownCount == (held, total, strapIcons)) return;
        shownCount = (held, total, strapIcons);
        for (int i = 0; i < cargoIcons.Length; i++)
        {
            Image icon = cargoIcons[i];
            icon.Node.Active = i < total;
            icon.Sprite = !strapIcons ? boxIcon : i < held ? strapIcon : strapBrokenIcon;
            icon.Tint = i < held ? CargoHeld : CargoLost;
        }
    }

    void Forget()
    {
        SetRisk(null);
        (shownMetres, shownCount) = (Nothing, null);
    }
}
