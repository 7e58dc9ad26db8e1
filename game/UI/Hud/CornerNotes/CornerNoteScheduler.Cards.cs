/*
 * Decides, as the last step of a scheduler tick, what the large and the small card show. Publish
 * refreshes the state of each pass in the window, skips those before focusSerial, lets
 * ApplyHandoff move the focus on, and then builds the cards from the first two passes left. The
 * announced flag and the last distance figure are written back into the window, so they carry over
 * to the next tick. It relies on the window having been retired and refilled beforehand.
 */
using System.Runtime.InteropServices;
using static Vantor.UI.Hud.CornerNoteSettings;

namespace Vantor.UI.Hud;

// When a corner is announced, and which two are on the cards.
public sealed partial class CornerNoteScheduler
{
    // A small card that has come up stays, even when the car slows down, and moves up once the corner before it is behind.
    long secondaryLatchSerial = NoSerial;
    long lastPrimarySerial = NoSerial;
    /// <summary>
    /// Runs for as long as the same serial stays first, and starts again from 0 with another.
    /// </summary>
    float primaryDwellSeconds;

    public float LastShowDistanceM { get; set; }

    /// <summary>
    /// At 30 m/s this is 30 * 1.25 + 8 = 45.5 m.
    /// </summary>
    float ReadingNoticeM => RouteSpeedMps * BrakeReadTimeSeconds + BrakeMarginM;

    public static int RoundToBucket(float metres)
    {
        int step = metres < 50f ? 5 : metres < 200f ? 10 : 25;
        // Adding a half before the floor rounds to the nearest step: 47 gives 45 and 123 gives
        // 120. The lower bound of one step turns 2 into 5 rather than 0.
        return step * Math.Max(1, Maths.FloorToInt(metres / step + 0.5f));
    }

    /// <summary>How many metres before its entry a corner is announced at the present speed.</summary>
    public float ShowDistanceFor(in CornerNoteDefinition corner)
    {
        float lead = MathF.Max(0.5f, LeadSeconds(Timing) + corner.LeadBiasSeconds);
        float gained = 0.5f * RouteAccelerationMps2 * Maths.Square(MathF.Min(lead, AccelerationPredictionMaxSeconds));
        // At a steady 30 m/s with normal timing this is 30 * 3.55 = 106.5 m; a special shape adds
        // 21 m, and full acceleration 4.5 m.
        return MathF.Max(MinimumShowDistanceM, RouteSpeedMps * (lead + TickNoticeMarginSeconds) + gained);
    }

    /// <summary>
    /// Overlapping corners give a negative gap, which the first arm takes as Into.
    /// </summary>
    static CornerNoteLink LinkBetween(in CornerNoteOccurrence first, in CornerNoteOccurrence second) => (second.EntryU - first.ExitU) switch
    {
        <= LinkedIntoGapM => CornerNoteLink.Into,
        <= LinkedAndGapM => CornerNoteLink.And,
        _ => CornerNoteLink.None,
    };

    float Ahead(in CornerNoteOccurrence pass) => (float)(pass.EntryU - ProgressU);

    CornerNoteDefinition CornerOf(in CornerNoteOccurrence pass) => catalog.Definitions[pass.DefinitionIndex];

    void Publish(float deltaTime)
    {
        // The span looks straight into the list, so changes to a pass are kept. The window must
        // not gain or lose entries while it is in use.
        Span<CornerNoteOccurrence> passes = CollectionsMarshal.AsSpan(window);
        foreach (ref CornerNoteOccurrence pass in passes) UpdateState(ref pass);
        while (!passes.IsEmpty && passes[0].Serial < focusSerial) passes = passes[1..];
        if (passes.IsEmpty || !passes[0].Announced)
        {
            Model = CornerNoteViewModel.Hidden;
            return;
        }
        if (ApplyHandoff(passes, deltaTime)) passes = passes[1..];

        LastShowDistanceM = ShowDistanceFor(CornerOf(passes[0]));
        Model = CornerNoteViewModel.Hidden with { Shown = true, Primary = BuildCard(ref passes[0]) };
        if (passes.Length < 2) return;
        CornerNoteLink link = LinkBetween(passes[0], passes[1]);
        bool soon = RouteSpeedMps > 0.5f && Ahead(passes[1]) / RouteSpeedMps <= SecondaryHorizonSeconds;
        // Any one of four reasons brings up the small card: a link, an announcement, arrival
        // within the horizon, or having been up already.
        if (link == CornerNoteLink.None && !passes[1].Announced && !soon && passes[1].Serial != secondaryLatchSerial) return;
        secondaryLatchSerial = passes[1].Serial;
        Model = Model with { Secondary = BuildCard(ref passes[1]) with { State = CornerNoteState.Pending }, Link = link };
    }

    void UpdateState(ref CornerNoteOccurrence pass)
    {
        float ahead = Ahead(pass);
        // Without this, a pass moving up from the small card could fall short of its show distance
        // and leave the large card empty.
        bool movesUp = pass.Serial == focusSerial && pass.Serial == secondaryLatchSerial;
        // The flag is only ever set here, so a shrinking show distance does not withdraw a card.
        pass.Announced |= movesUp || ahead <= ShowDistanceFor(CornerOf(pass));
        pass.State = ahead <= EntryToleranceM ? CornerNoteState.Active
            : !pass.Announced ? CornerNoteState.Pending
            : ahead <= RouteSpeedMps * NearBandSeconds ? CornerNoteState.Near
            : CornerNoteState.Announced;
    }

    /// <returns>True when the large card has moved on from the first pass to the second.</returns>
    bool ApplyHandoff(Span<CornerNoteOccurrence> passes, float deltaTime)
    {
        ref CornerNoteOccurrence primary = ref passes[0];
        primaryDwellSeconds = primary.Serial == lastPrimarySerial ? primaryDwellSeconds + deltaTime : 0f;
        lastPrimarySerial = primary.Serial;
        if (passes.Length < 2 || primary.State != CornerNoteState.Active) return false;

        ref CornerNoteOccurrence next = ref passes[1];
        bool dealtWith = ProgressU >= primary.ApexU && primaryDwellSeconds >= MinimumPrimaryDwellSeconds && next.Announced;
        // A next corner within reading distance takes the large card at once, even before the apex
        // or the minimum dwell.
        if (!dealtWith && Ahead(next) > ReadingNoticeM) return false;
        primary.State = CornerNoteState.HandedOff;
        next.Announced = true;
        // This is what keeps the old pass off the cards; its HandedOff state is overwritten by the
        // next UpdateState.
        focusSerial = next.Serial;
        secondaryLatchSerial = NoSerial;
        return true;
    }

    CornerNoteCardModel BuildCard(ref CornerNoteOccurrence pass)
    {
        CornerNoteDefinition corner = CornerOf(pass);
        float ahead = Ahead(pass), approach = 1f - Maths.Clamp01(ahead / ShowDistanceFor(corner));
        // The figure never grows for one pass.
        if (ahead > DistanceHiddenBelowM) pass.LastBucketM = Math.Min(pass.LastBucketM, RoundToBucket(ahead + DistanceBucketHysteresisM));
        // LastBucketM starts at the largest int, so the first figure is always taken. The added
        // 1.5 m delays each drop: 60 gives way to 50 below 53.5 m, not below 55.
        int distance = ahead > DistanceHiddenBelowM ? pass.LastBucketM : 0;
        return new(true, OccurrenceKey(pass), corner.Direction, corner.Shape, corner.Grade, pass.State, distance, approach, corner.EntryM);
    }

    long OccurrenceKey(in CornerNoteOccurrence pass)
    {
        const long Mix = 486187739;
        // The lap makes the same corner a new card next time round, and Epoch renews every key
        // after a reset.
        return (((identity.Route * Mix + identity.Geometry) * Mix + Epoch) * Mix + pass.DefinitionIndex) * Mix + pass.LapOrdinal;
    }
}
