/*
 * Turns the open route, the selection blend and the road hint into shader values for the routes,
 * the stage ribbons and the glow meshes. SetSelectionBlend, SetSelectionColor and FadeHint keep
 * their input in fields and call ApplyRoads, which does nothing before the map is built.
 * ApplyRoads swaps lit for open once the blend is zero, settles which stages are drawn, and then
 * writes ribbons and glows. Values of one road go into its renderer's property block, and the
 * common dimming into a shader global.
 */
using Vantor.Track;

namespace Vantor.CityMap;

// What the ribbons and the glows of the roads are told.
public sealed partial class VuviriCityMapPresenter
{
    // The card's opening, the gates' pictures and each gate take their frames longer when they are first drawn, so they take turns.
    const float UploadFrom = 0.05f, StartGateFrom = 0.15f, FinishGateFrom = 0.3f;

    const float HintFadeSeconds = 0.2f;

    const float SelectedDim = 0.4f, LockedDim = 0.9f, GlowFeather = 40f, Endless = 1e6f;

    static readonly Color AccentColor = new(0.1f, 0.85f, 1f);
    static readonly ShaderId DimId = "_VuviriDim", LockedDimId = "_LockedDim", UnlockEndsId = "_UnlockEnds";
    static readonly ShaderId SelectedId = "_Selected", SelectedSpanId = "_SelectedSpan", FlowId = "_DirectionFlow",
        ColorId = "_DirectionColor";
    static readonly ShaderId SelectionId = "_Selection", RangeId = "_Range", TopColorId = "_TopColor";
    static readonly ShaderId DriftSectionsAId = "_DriftSectionsA", DriftSectionsBId = "_DriftSectionsB";

    Color directionColor = Color.White, hintColor;
    MapStage? hintStage;
    float selectionBlend, hintDirection, hintBlend;
    bool hinting;

    /// <summary>How far the chosen route stands out, and how much of its gates shows.</summary>
    public void SetSelectionBlend(float dim, float route)
    {
        // Stands before the early return, so a change of dim alone still reaches the shader.
        Shader.Globals.Set(DimId, dim * SelectedDim);
        // Falls between 0.05 and 0.15, before the start gate begins to show.
        if (route is > UploadFrom and < StartGateFrom && lit.GatesValid) HologramGateSharedResources.Upload(sparedLevels: 1 + Graphics.SparedLevels);
        // The gates come in one after the other: at a route of 0.575 the start gate is at 0.5 and
        // the finish gate, which begins at 0.3, at about 0.39.
        raceStartGate.SetVisibility(lit.StartGateShown ? Maths.InverseLerp(StartGateFrom, 1f, route) : 0f);
        raceFinishGate.SetVisibility(lit.FinishGateShown ? Maths.InverseLerp(FinishGateFrom, 1f, route) : 0f);
        if (route == selectionBlend) return;
        selectionBlend = route;
        ApplyRoads();
    }

    public void SetSelectionColor(Color colour)
    {
        directionColor = colour;
        ApplyRoads();
    }

    /// <summary>Runs arrows along a pin's road, without choosing it, until a card opens.</summary>
    public void BeginRoadHint(int pin, Color colour) =>
        (hintStage, hintDirection, hintColor, hinting) = (StageOf(pin), MapPins.ReverseOf(pin) ? -1f : 1f, colour, true);

    /// <summary>
    /// Clears only the flag. Stage, colour and direction stay, because FadeHint still needs them
    /// while the arrows fade out.
    /// </summary>
    public void EndRoadHint() => hinting = false;

    void FadeHint(float dt)
    {
        // A chosen stage outranks the hint, which then fades even if nobody ended it.
        float wanted = hinting && selected == null ? 1f : 0f;
        if (hintBlend == wanted) return;
        // With a dt of 0.05 this moves a quarter of the way. MoveTowards lands on the target
        // itself, so the exact comparison above ends the fade.
        hintBlend = Maths.MoveTowards(hintBlend, wanted, dt / HintFadeSeconds);
        ApplyRoads();
    }

    void ApplyVisuals()
    {
        ApplyCaps();
        ApplyRoads();
    }

    void ApplyRoads()
    {
        if (!IsBuilt) return;
        // Each prepared route is a new object, so comparing references is enough. Swapping before
        // the blend is zero would make the old route's light jump to the new road.
        if (selectionBlend == 0f && lit != open)
        {
            lit = open;
            if (lit.GatesValid) PlaceRaceGates();
        }
        foreach (MapTrack track in tracks) ApplyRoute(track);

        // A chosen stage that lies within a longer one takes its place.
        MapStage? visualStage = lit.Route.Stage;
        // Shown but not drawn means that a longer stage normally covers it. While it is promoted,
        // the stages in its ContainedBy are hidden, so that the two ribbons don't overlap.
        bool promoted = visualStage is { Shown: true, Drawn: false };
        foreach (MapStage stage in stages)
            stage.RenderDrawn = promoted ? stage == visualStage || (stage.Drawn && !visualStage!.ContainedBy.Contains(stage)) : stage.Drawn;
        // Needs its own loop: LitRange asks the neighbours for RenderDrawn, so that must be
        // settled for all stages first.
        foreach (MapStage stage in stages) ApplyRibbon(stage);
        ApplyGlows();
    }

    void ApplyRoute(MapTrack track)
    {
        // A track that is not fully shown can still light its route between two joined stages, but
        // only if both are shown.
        bool pairLit = !track.FullyShown && track.JoinedPair is [{ Shown: true }, { Shown: true }];
        float light = track.FullyShown ? PassLight(track) : pairLit ? LowestLight(track.JoinedPair) : 0f;
        // Full light gives 0 and no light gives 0.9, so a locked road is never dimmed entirely.
        track.RouteRenderer.Block.Set(LockedDimId, (1f - light) * LockedDim);
        track.RouteRenderer.Block.Set(UnlockEndsId, pairLit ? track.JoinedRouteEnds : Vector4.Zero);
    }

    void ApplyRibbon(MapStage stage)
    {
        stage.Renderer.Enabled = stage.RenderDrawn;
        if (!stage.RenderDrawn) return;
        StageWindow window = WindowOn(stage);
        float chosen = window.Stage != null ? selectionBlend : 0f, hinted = stage == hintStage ? hintBlend : 0f;

        // A card that opens takes the hint's light over, which draws in to the chosen part.
        float taken = hinted > 0f ? chosen / (chosen + hinted) : 1f;
        // With a window of 0.2 to 0.6 and chosen and hinted both at 0.5, taken is 0.5 and the span
        // runs from 0.1 to 0.8 of the stage. When the hint is gone, taken is 1 and the span is the
        // window itself. Without a hint the division is skipped, which avoids zero over zero.
        float length = stage.EndV - stage.StartV, from = window.From * taken, to = Maths.Lerp(1f, window.To, taken);
        var span = new Vector4(stage.StartV + from * length, stage.StartV + to * length, MathF.Max(length * 0.03f, 0.5f), 1f);
        PropertyBlock block = stage.Renderer.Block;
        block.Set(SelectedId, MathF.Min(chosen + hinted, 1f));
        // The direction switches at the halfway point, as a blend of -1 and 1 would pass through
        // standstill. The colour can blend.
        block.Set(FlowId, taken >= 0.5f ? lit.DirectionFlow : hintDirection);
        block.Set(ColorId, Color.Lerp(hintColor, directionColor, taken));
        block.Set(UnlockEndsId, LitRange(stage));
        block.Set(SelectedSpanId, window.Stage != null && !window.IsWhole ? span : Vector4.Zero);
        SetDriftSections(block, stage, stage.StartV, length);
    }

    /// <summary>The part of a stage that is chosen, if any.</summary>
    StageWindow WindowOn(MapStage stage)
    {
        // The first stretch on the stage wins. Without one the default window has no Stage, and
        // callers test for that.
        foreach (StageWindow stretch in lit.Stretches)
            if (stretch.Stage == stage) return stretch;
        return default;
    }

    /// <summary>The part of a stage that has traced itself in by now.</summary>
    StageWindow Traced(MapStage stage) => stage.NewSpan
        ? new StageWindow(stage, Maths.Lerp(stage.SpanFrom, 0f, RevealProgress), Maths.Lerp(stage.SpanTo, 1f, RevealProgress))
        : new StageWindow(stage);

    Vector4 LitRange(MapStage stage)
    {
        // This local hides the field of the same name: here it is the traced part, not the route.
        StageWindow lit = Traced(stage);
        bool loop = lit.IsWhole && stage.Track.FullyShown;
        // An end is left open only when the trace has reached it and a drawn stage joins there, so
        // no edge shows at the seam. A whole stage of a fully shown track is open at both ends.
        bool comesOn = loop || (lit.From <= 0f && stage.StartJoins.Exists(static other => other.RenderDrawn));
        bool goesOn = loop || (lit.To >= 1f && stage.EndJoins.Exists(static other => other.RenderDrawn));
        // A stage from 200 to 600, traced from 0.25 to 1, starts at 300 and ends at 600, or at
        // Endless if a drawn stage follows.
        float start = Maths.Lerp(stage.StartV, stage.EndV, lit.From), end = Maths.Lerp(stage.StartV, stage.EndV, lit.To);
        return new Vector4(comesOn ? -Endless : start, goesOn ? Endless : end, stage.FadeV, 0f);
    }

    void ApplyGlows()
    {
        ShowGlow(joinedModel, lit.Joined, directionColor, selectionBlend);
        if (!IsRevealing)
        {
            ShowGlow(stageModel, lit.Route, directionColor, selectionBlend);
            return;
        }
        // Zero until TraceStart, then 1 up to TraceEnd, because the clamp holds the negative time
        // at 0, then down to zero over GlowFadeSeconds.
        float strength = RevealSeconds < TraceStart ? 0f : 1f - Maths.Clamp01((RevealSeconds - TraceEnd) / GlowFadeSeconds);
        // During a reveal the route's glow mesh is lent to the stage that traces itself in.
        ShowGlow(stageModel, glowStage == null ? default : Traced(glowStage), AccentColor, strength);
    }

    void ShowGlow(MeshRenderer glow, StageWindow window, Color colour, float strength)
    {
        glow.Enabled = window.Stage != null && strength > 0.001f;
        if (!glow.Enabled) return;
        float length = window.Stage!.Bake.length;
        glow.Mesh = window.Stage.Bake.modelMesh;
        glow.Block.Set(SelectionId, strength);
        glow.Block.Set(TopColorId, colour);
        // Measured along the bake's length, while ribbons use their V range. A zero vector stands
        // for the whole stage.
        glow.Block.Set(RangeId, window.IsWhole ? Vector4.Zero : new Vector4(window.From * length, window.To * length, GlowFeather, 1f));
        SetDriftSections(glow.Block, window.Stage, 0f, length);
    }

    void SetDriftSections(PropertyBlock block, MapStage stage, float offset, float length)
    {
        // Drift sections are shares of the route's first stage, so other stages get a count of
        // zero.
        int count = stage == lit.Route.Stage ? lit.DriftSections.Count : 0;
        Vector2 Section(int i) =>
            i < count ? new Vector2(offset) + new Vector2(lit.DriftSections[i].From, lit.DriftSections[i].To) * length : default;
        // A section from 0.4 to 0.6 with offset 50 and length 200 becomes 130 to 170. Three
        // sections fill the two vectors, together with the count and the feather, which is
        // converted to the same unit as length.
        block.Set(DriftSectionsAId, new Vector4(Section(0), Section(1).X, Section(1).Y));
        block.Set(DriftSectionsBId, new Vector4(Section(2), count, count == 0 ? 0f : DriftFeather / stage.Bake.length * length));
    }
}
