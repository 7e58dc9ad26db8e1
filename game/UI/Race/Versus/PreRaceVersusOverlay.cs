using Vantor.Audio;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Race;

/// <summary>The card that covers a race's loading: the mode and the course, and who races whom.</summary>
public sealed partial class PreRaceVersusOverlay : Component
{
    const float EntranceLength = 1.25f;
    const float BeatsPerSecond = 5f, DriftHalfSeconds = 6f, ArtGrowth = 0.1f, RollUnits = 44f;
    const float PatientSeconds = 3.5f;    // a road whose light the driver has never drawn takes longer

    [Authored] float exitSeconds = 0.52f, travelPixels = 1250f, carLead = 380f, flashStrength = 0.45f;
    [Authored] OpacityGroup rootGroup, header, centerBand, footer;
    [Authored] VersusPanel playerPanel, opponentPanel, soloPanel;
    [Authored] RawImage keyArt;
    [Authored] ArcadeText modeTitle, trackTitle;
    [Authored] Node vsMark;
    [Authored] Image flash;
    [Authored] Graphic[] ground = [], beats = [];
    [Authored] Text patience;

    float held = -1f;    // seconds since the entrance; negative before it has ended

    public enum Layout { Versus, Pack, Solo }

    public Layout ShownLayout { get; private set; }

    /// <summary>Fills the card for the coming race, and stands it at the start of its entrance.</summary>
    public void Prepare()
    {
        (Node.Active, rootGroup.Alpha, held) = (true, 1f, -1f);
        playerPanel.Node.Active = opponentPanel.Node.Active = soloPanel.Node.Active = true;
        Populate();
        soloPanel.Node.Active = ShownLayout == Layout.Solo;
        playerPanel.Node.Active = opponentPanel.Node.Active = centerBand.Node.Active = ShownLayout != Layout.Solo;
        Pose(0f);
    }

    public IEnumerator PlayEntrance()
    {
        yield return MenuMotion.Over(EntranceLength, share => Pose(share * EntranceLength));
        held = 0f;
    }

    /// <param name="setBlackAlpha">Is given the card's opacity, so that the black behind it goes with it.</param>
    public IEnumerator PlayExit(Action<float> setBlackAlpha)
    {
        yield return MenuMotion.Over(exitSeconds, share =>
        {
            float slide = Easing.InCubic(share), fade = 1f - MenuMotion.Ease(share);
            playerPanel.Place(travelPixels * slide, fade);
            soloPanel.Place(travelPixels * slide, fade);
            opponentPanel.Place(-travelPixels * slide, fade);
            centerBand.Node.LocalScale = new Vector3(1f + 0.35f * slide, 1f, 1f);
            rootGroup.Alpha = fade;
            setBlackAlpha?.Invoke(fade);
        });
        Node.Active = false;
    }

    protected override void OnCreate() => Node.Active = false;

    // However long the road takes, the card never looks stuck.
    protected override void OnFrame()
    {
        for (int i = 0; i < beats.Length; i++)
        {
            float since = Maths.Repeat(BeatsPerSecond * Math.Max(held, 0f) - i, beats.Length);
            beats[i].Alpha = held < 0f ? 0f : 0.2f + 0.8f * Maths.Square(Math.Max(1f - since / 2f, 0f));
        }
        patience.Alpha = Maths.Clamp01(held - PatientSeconds);
        if (held < 0f) return;
        held += Time.UnscaledFrame;
        float drift = held / (held + DriftHalfSeconds);
        keyArt.Node.LocalScale = new Vector3(1f + ArtGrowth * drift);
        foreach (VersusPanel panel in (ReadOnlySpan<VersusPanel>)[playerPanel, opponentPanel, soloPanel])
            panel.Drive(held, (panel == opponentPanel ? -RollUnits : RollUnits) * drift);
    }

    void Pose(float seconds)
    {
        float Phase(float from, float to) => Maths.Clamp01((seconds - from) / (to - from));

        float art = Easing.OutCubic(Phase(0f, 0.35f));
        (keyArt.Alpha, keyArt.Node.LocalScale) = (art, new Vector3(1.08f - 0.08f * art));
        foreach (Graphic part in ground) part.Tint = Color.Lerp(Color.Black, Color.White, art);
        // What is to be done takes the longest to read, so it does not wait for the cars.
        header.Alpha = footer.Alpha = Phase(0.08f, 0.4f);
        modeTitle.Node.LocalScale = new Vector3(1.3f - 0.3f * Easing.OutCubic(header.Alpha));

        float band = Easing.OutCubic(Phase(0.22f, 0.45f)), lit = Phase(0.4f, 0.7f), mark = Phase(0.4f, 0.66f);
        (centerBand.Alpha, centerBand.Node.LocalScale) = (band > 0f ? 1f : 0f, new Vector3(band, 1f, 1f));
        flash.Alpha = lit > 0f ? flashStrength * Maths.Square(1f - lit) : 0f;
        if (mark > 0f && !vsMark.Active) UIAudio.Play(UICue.StarSlam);
        (vsMark.Active, vsMark.LocalScale) = (mark > 0f, new Vector3(2.3f - 1.3f * Easing.OutBack(mark)));
        targetValue.Node.LocalScale = new Vector3(1.6f - 0.6f * Easing.OutBack(Phase(0.3f, 0.6f)));

        float arrived = Easing.OutCubic(Phase(0f, 0.42f)), lead = carLead * (1f - Easing.OutBack(Phase(0.06f, 0.6f)));
        foreach (VersusPanel panel in (ReadOnlySpan<VersusPanel>)[playerPanel, opponentPanel, soloPanel])
        {
            float side = panel == opponentPanel ? 1f : -1f;
            panel.Place(side * travelPixels * (1f - arrived), arrived);
            panel.Reveal(side * lead, Easing.OutCubic(Phase(0.3f, 0.55f)), Phase(0.45f, EntranceLength));
        }
    }
}
