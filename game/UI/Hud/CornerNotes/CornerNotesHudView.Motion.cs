/*
 * Animates the corner cards from one frame to the next. Present runs while the model is shown and
 * FadeOut while it is not; both advance a few progress values and end in ApplyFades, which works
 * out position, scale and opacity from those values alone. TakePrimary sets the starting values
 * when the large card changes: promoted from the small card, born on the road, or faded in at
 * home. For the progress values 1 means finished, so HideImmediate rests them there.
 */
using static Vantor.UI.Hud.CornerNoteArt;
using static Vantor.UI.Hud.CornerNoteSettings;

namespace Vantor.UI.Hud;

// A new card grows out of its corner on the road, or out of the small card.
public sealed partial class CornerNotesHudView
{
    const float EntryScale = 0.86f, FarScale = 0.94f, NearScale = 1.08f, ApproachScaleSeconds = 0.5f, PromoteSeconds = 0.3f;
    const float RoadArrivalSeconds = 1.1f, HurriedArrivalSeconds = 0.25f, RoadHoldShare = 0.3f, RoadScale = 0.5f, RoadAlpha = 0.45f;
    const float RoadLiftM = 2f, RoadBirthMaxApproach = 0.35f, SecondarySlide = 4f;

    /// <summary>
    /// In fractions of the view; a corner that projects outside it does not give birth to a card.
    /// </summary>
    static readonly Rect BirthViewport = Rect.FromMinMax(0.08f, 0.15f, 0.92f, 0.95f);

    [Authored] CornerNoteCard primaryNote, secondaryNote, passedNote;

    Vector2? primaryHomePosition;
    Vector2 roadOffset;
    CornerNoteCardModel shownPrimary;
    long shownSecondaryKey;
    float primaryFade, secondaryFade, primarySettle, primaryPromote, primaryApproachScale, roadArrival;

    /// <summary>Set while a banner or a rival's tag stands between the road and the cards: no card then rises from the road.</summary>
    public bool WayFromRoadBlocked { get; set; }

    /// <summary>
    /// Read once and then kept, because Place moves the card afterwards and a later reading would
    /// take an animated position for home.
    /// </summary>
    Vector2 PrimaryHome => primaryHomePosition ??= primaryNote.Rect.Position;
    Vector2 SecondaryHomePosition => PrimaryHome + new Vector2((PrimarySize + SecondarySize) / 2f + CardGap, 0f);

    public void HideImmediate()
    {
        Model = CornerNoteViewModel.Hidden;
        // The default card has key 0, so the next card shown differs from it and goes through
        // TakePrimary.
        shownPrimary = default;
        shownSecondaryKey = 0;
        primaryFade = 0f;
        secondaryFade = 0f;
        primarySettle = 1f;
        primaryPromote = 1f;
        primaryApproachScale = FarScale;
        roadArrival = 1f;
        primaryNote.Clear();
        secondaryNote.Clear();
        passedNote.Fade(1f);
        ApplyFades();
        Node.Active = false;
    }

    static float ApproachScaleFor(in CornerNoteCardModel card) => Maths.Lerp(FarScale, NearScale, Easing.OutQuad(card.Approach01));

    void Present(float dt)
    {
        Node.Active = true;
        bool still = ReducedMotion;
        CornerNoteCardModel primary = Model.Primary, secondary = Visibility == CornerNoteVisibility.Minimal ? default : Model.Secondary;
        // Has to run before the shown card and key are overwritten, since TakePrimary compares
        // with the small card's old key and leaves the old large card behind to fade.
        if (primary.Key != shownPrimary.Key) TakePrimary(primary);
        shownPrimary = primary;
        if (secondary.Key != shownSecondaryKey && secondary.Shown && !still) secondaryFade = 0f;
        shownSecondaryKey = secondary.Key;

        primaryFade = Maths.MoveTowards(primaryFade, 1f, dt / EntryFadeSeconds);
        primarySettle = Maths.MoveTowards(primarySettle, 1f, dt / EntryFadeSeconds);
        primaryPromote = Maths.MoveTowards(primaryPromote, 1f, dt / PromoteSeconds);
        primaryApproachScale = still ? 1f : Maths.MoveTowards(primaryApproachScale, ApproachScaleFor(primary), dt / ApproachScaleSeconds);
        roadArrival = still ? 1f : Maths.MoveTowards(roadArrival, 1f, dt / (WayFromRoadBlocked ? HurriedArrivalSeconds : RoadArrivalSeconds));
        // Projected again each frame while the card is travelling, as the camera moves. When that
        // fails, the last good offset stays.
        if (roadArrival < 1f && TryProjectRoad(primary.EntryM, out Vector2 offset)) roadOffset = offset;
        // The small card waits until the large one has left its place or arrived from the road.
        bool secondaryUp = secondary.Shown && primaryPromote >= 1f && roadArrival >= 1f;
        secondaryFade = Maths.Clamp01(secondaryFade + (secondaryUp ? dt / EntryFadeSeconds : -dt / ExitFadeSeconds));

        primaryNote.Show(primary);
        // When there is no small card, the old content is left in place so that it can fade out.
        if (secondary.Shown) secondaryNote.Show(secondary);
        ApplyFades();
    }

    void TakePrimary(in CornerNoteCardModel card)
    {
        // The corner that lies behind now fades where it stood.
        if (primaryFade > 0f) passedNote.StandIn(primaryNote, shownPrimary);
        primaryPromote = 1f;
        roadArrival = 1f;
        primaryApproachScale = ApproachScaleFor(card);
        if (ReducedMotion) return;
        // The large card takes over the small one's opacity and, with promotion at 0, its place
        // and size, so the change is seamless. Clearing the key makes the next small card count as
        // new.
        if (card.Key == shownSecondaryKey && secondaryFade > 0.001f)
        {
            primaryFade = secondaryFade;
            secondaryFade = 0f;
            primaryPromote = 0f;
            primarySettle = 1f;
            shownSecondaryKey = 0;
            return;
        }
        // A corner already well into its approach fades in at home instead. Any old roadOffset is
        // then harmless, because a finished arrival gives it no weight.
        bool bornOnRoad = !WayFromRoadBlocked && card.Approach01 <= RoadBirthMaxApproach && TryProjectRoad(card.EntryM, out roadOffset);
        (primaryFade, roadArrival, primarySettle) = bornOnRoad ? (0f, 0f, 1f) : (0f, 1f, EntryScale);
    }

    void FadeOut(float dt)
    {
        if (!Node.Active) return;
        primaryFade = Maths.MoveTowards(primaryFade, 0f, dt / ExitFadeSeconds);
        secondaryFade = Maths.MoveTowards(secondaryFade, 0f, dt / ExitFadeSeconds);
        primaryPromote = Maths.MoveTowards(primaryPromote, 1f, dt / PromoteSeconds);
        ApplyFades();
        // Resets everything once both cards are nearly invisible, and switches the node off so
        // that later calls return early.
        if (primaryFade <= 0.01f && secondaryFade <= 0.01f) HideImmediate();
    }

    void ApplyFades()
    {
        // The card holds at the road point for the first 0.3 of its arrival, about 0.33 s at the
        // normal pace, before it travels home.
        float onRoad = 1f - Maths.SmoothRamp(RoadHoldShare, 1f, roadArrival), promoted = Maths.SmoothStep(primaryPromote);
        // Promotion starts at the small card's size relative to the large one and ends at the size
        // set by settling and approach.
        float scale = Maths.Lerp(SecondarySize / PrimarySize, primarySettle * primaryApproachScale, promoted);
        Vector2 position = Vector2.Lerp(SecondaryHomePosition, PrimaryHome, promoted) + roadOffset * onRoad;
        primaryNote.Place(position, scale * Maths.Lerp(1f, RoadScale, onRoad), primaryFade * Maths.Lerp(1f, RoadAlpha, onRoad));
        float slide = ReducedMotion ? 0f : (1f - secondaryFade) * SecondarySlide;
        secondaryNote.Place(SecondaryHomePosition + new Vector2(slide, 0f), 1f, secondaryFade);
    }

    bool TryProjectRoad(float entryM, out Vector2 offset)
    {
        offset = Vector2.Zero;
        if (Camera.Main is not { } camera || !boundRoad!.GetPointAtDistance(entryM, out Vector3 point, out _, out _)) return false;
        point += Vector3.Up * RoadLiftM;
        Vector3 seen = camera.WorldToViewport(point);
        // Points behind the camera, or within 1 m of its plane, are refused because their
        // projection is of no use.
        if (seen.Z <= 1f || !BirthViewport.Contains(seen.XY)) return false;
        // The difference between the two positions is the constant shift from anchored to local
        // space; adding home cancels the card's present animated position.
        Vector2 home = primaryNote.Rect.LocalPosition - primaryNote.Rect.Position + PrimaryHome;
        offset = primaryNote.Rect.Parent!.ScreenToLocal(camera.WorldToScreen(point).XY) - home;
        return true;
    }
}
