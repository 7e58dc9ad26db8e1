/*
 * Keeps the cargo bars in step with the load, and fades the driving HUD out during a pause.
 * BindBars hands over the load and the camera, SetBarsShown lays the bars out in their docks, and
 * OnLateFrame then writes their health first and their places second. The bars float or dock as a
 * group, and docked and dockTimer together keep them from flickering between the two.
 */
using Vantor.UI.Hud;

namespace Vantor.Story;

// A bar floats over each box or strap. While the camera cannot see them all, the bars sit in their docks.
public sealed partial class PartsRunHud
{
    const float EdgeMargin = 6f, PauseFadeSeconds = 0.1f;

    [Authored] OpacityGroup driving;
    [Authored] UiRect strapLayer;
    [Authored] StrapBarView[] strapBars = [];
    [Authored] UiRect[] docks = [];
    [Authored] float dockHysteresisSeconds = 0.2f;

    ICargoHealthBars straps;
    Camera? gameCamera;
    Vector2[] projected = [];
    bool docked;
    float dockTimer;

    protected override int Order => HookOrder.AfterCameras;

    public void BindBars(ICargoHealthBars? payload, Camera? camera) =>
        (straps, gameCamera, projected) = (payload!, camera, new Vector2[strapBars.Length]);

    public void SetBarsShown(bool shown)
    {
        strapLayer.Node.Active = shown && straps != null;
        if (!strapLayer.Node.Active) return;
        (docked, dockTimer) = (true, dockHysteresisSeconds);    // the first picture already has them in their places
        for (int i = 0; i < strapBars.Length; i++)
        {
            // The sibling index restores the order that ShowGone changes when it lifts a bar to
            // the front. There must be a dock for each bar.
            Node bar = strapBars[i].Node;
            (bar.Active, bar.LocalScale, bar.SiblingIndex) = (i < straps!.BarCount, new Vector3(straps.BarScale), i);
            bar.Rect().LocalPosition = docks[i].LocalPosition;
            strapBars[i].SetIcon(straps is FlatbedPayload ? strapIcon : boxIcon);
        }
    }

    protected override void OnLateFrame()
    {
        // This canvas lies above the pause menu.
        driving.Alpha += (RacingHudScreenView.Current is { IsPaused: true } ? -1f : 1f) * Time.UnscaledFrame / PauseFadeSeconds;
        if (!strapLayer.Node.Active || straps is not { Loaded: true }) return;
        int count = Math.Min(strapBars.Length, straps.BarCount);
        for (int i = 0; i < count; i++) UpdateBar(i);
        PlaceBars(count);
    }

    void UpdateBar(int index)
    {
        CargoBarState state = straps.BarState(index);
        Color band = state.Straining ? StrapBarView.Straining
            : state.Health > 0.5f ? HealthGood : state.Health > 0.25f ? HealthWorn : HealthLow;
        if (state.Broken) strapBars[index].ShowGone(straps.GoneLabel(index));
        else strapBars[index].ShowHealth(Maths.Clamp01(state.Health), band);
    }

    void PlaceBars(int count)
    {
        bool allProjected = TryProjectAll(count);
        // When docked equals allProjected the bars are in the wrong mode: docked though all can be
        // seen, or floating though one cannot. That must last for dockHysteresisSeconds without a
        // break before the mode flips. SetBarsShown fills the timer beforehand, so bars that can
        // all be seen in the first frame float at once.
        dockTimer = docked == allProjected ? dockTimer + Time.UnscaledFrame : 0f;
        if (dockTimer >= dockHysteresisSeconds) (docked, dockTimer) = (!allProjected, 0f);
        // Floating bars hold their last place meanwhile, because a failed projection leaves
        // projected only partly renewed.
        if (!docked && !allProjected) return;
        for (int i = 0; i < count; i++) strapBars[i].Node.Rect().LocalPosition = docked ? docks[i].LocalPosition : projected[i];
    }

    bool TryProjectAll(int count)
    {
        for (int i = 0; i < count; i++)
        {
            if (!StrapBarProjection.TryProject(gameCamera, strapLayer, straps.BarAnchorWorld(i), out Vector2 point)) return false;
            Vector2 size = strapBars[i].Node.Rect().Size * straps.BarScale;
            projected[i] = StrapBarProjection.KeepInside(strapLayer.Local, point + straps.BarOffset(i), size, EdgeMargin);
            for (int j = 0; j < i; j++) KeepWordsApart(i, j, size);
        }
        return true;
    }

    /// <summary>On boxes that broke side by side one word would lie on the other.</summary>
    void KeepWordsApart(int one, int other, Vector2 size)
    {
        Vector2 apart = projected[one] - projected[other], overlap = size - Vector2.Abs(apart);
        if (overlap.X <= 0f || overlap.Y <= 0f || !straps.BarState(one).Broken || !straps.BarState(other).Broken) return;
        // Both words move, so each takes half of the overlap: at size (100, 20) and 80 apart in X
        // alone, the overlap is (20, 20) and each moves 10. The overlap in Y caps the step.
        float step = MathF.CopySign(MathF.Min(overlap.X / 2f, overlap.Y), apart.X);
        projected[one].X += step;
        projected[other].X -= step;
    }
}
