/*
 * Plays the confirm animation of a carousel and can put everything back afterwards. Play resets
 * what an earlier run left, captures the state of cards and surroundings, locks the carousel and
 * starts a routine that samples the sequence each frame. The routine raises completed a little
 * before the end and finished at the end, but restores nothing. The carousel therefore stays
 * locked until ResetImmediate, which OnDisable also calls.
 */
using Vantor.UI.Animation;

namespace Vantor.UI.Widgets;

/// <summary>
/// The animation of a confirmed carousel card: it swells and fades in a flare, its neighbours fly out and the screen round it fades.
/// Everything stays as it ends until <see cref="ResetImmediate"/>.
/// </summary>
public sealed partial class HorizontalSelectionTransition : Component
{
    [Authored] float playbackSpeed = 4f;    // divides all times but the overlap
    [Authored] float destinationOverlap = 0.06f, totalDuration = 0.88f;

    readonly List<CardState> cardStates = [];
    readonly List<GroupState> chromeStates = [];
    Graphic? confirmationGlowImage;
    Routine? routine;

    public bool IsPlaying { get; private set; }

    HorizontalCarousel Carousel => field ??= Node.Get<HorizontalCarousel>()!;

    /// <param name="completed">Runs shortly before the end, so that the next screen can begin.</param>
    public bool Play(Node? fadeScope, Action completed, Action? finished)
    {
        if (IsPlaying) return false;
        if (Carousel is not { Cards.Count: > 0 })
        {
            Log.Error($"[HorizontalSelectionTransition] Cannot play on {Node.Name}: carousel={Carousel != null}, cards=0.");
            return false;
        }

        // Has to come before Capture, or the end state of the last run would be stored as the
        // state to return to.
        ResetImmediate();
        // Checked before anything is captured or locked, so a refusal leaves nothing to undo.
        if (!IsRunning || Carousel.Cards[Carousel.SelectedIndex].OrNull() is not { } chosen) return false;
        Capture(fadeScope, chosen);
        IsPlaying = true;
        Carousel.SetTransitionActive(true);
        routine = StartRoutine(Run(BuildSequence(chosen), completed, finished));
        return true;
    }

    public void ResetImmediate()
    {
        StopRoutine(routine);
        cardStates.ForEach(state => state.Restore());
        chromeStates.ForEach(state => state.Restore());
        cardStates.Clear();
        chromeStates.Clear();
        // The flare is a clone made for one run, so it is destroyed where the other nodes are
        // restored.
        confirmationGlowImage.OrNull()?.Node.Destroy();
        (routine, confirmationGlowImage, IsPlaying) = (null, null, false);
        Carousel?.SetTransitionActive(false);
    }

    protected override void OnDisable() => ResetImmediate();

    IEnumerator Run(UiAnimationSequence sequence, Action? completed, Action? finished)
    {
        // By default the hand-off comes at 0.88 / 4 - 0.06 = 0.16 seconds and the end at 0.22 or
        // later, since a longer sequence is played out.
        float handOff = Seconds(totalDuration) - destinationOverlap, end = Math.Max(Seconds(totalDuration), sequence.Duration);
        // Sets the starting pose at once, before the first wait.
        sequence.Sample(0f);
        for (float elapsed = 0f; elapsed < end;)
        {
            yield return null;
            elapsed += Time.UnscaledFrame;
            sequence.Sample(elapsed);
            // The hand-off also happens when one long frame jumps past the end. Clearing completed
            // as it is taken keeps later passes from raising it again.
            if (elapsed < handOff && elapsed < end) continue;
            (var next, completed) = (completed, null);
            next.Raise();
        }

        (routine, IsPlaying) = (null, false);
        // Does something only if the loop never ran, as with an end of 0. IsPlaying is already
        // false, so the callbacks may start another run.
        completed.Raise();
        finished.Raise();
    }

    /// <summary>
    /// The floor keeps a speed of zero or less from dividing by zero or giving negative times.
    /// </summary>
    float Seconds(float authored) => authored / Math.Max(playbackSpeed, 0.01f);

    void Capture(Node? fadeScope, SelectionCard chosen)
    {
        // Cards come first, because HoldsNoCard looks them up when the chrome is chosen. Distance
        // is the index less the chosen one: card 1 with 3 chosen gets -2.
        foreach (var (index, card) in Carousel.Cards.Index())
        {
            if (card.IsAlive()) cardStates.Add(new CardState(card, index - Carousel.SelectedIndex));
        }

        // Leaves out the branch that holds this carousel, which would fade the cards with it.
        if (fadeScope != null) CaptureChrome(fadeScope, child => !Node.IsWithin(child));
        // Skipped when the scope is this node: a second capture would store input as already off
        // and restore it that way.
        if (fadeScope != Node) CaptureChrome(Node, HoldsNoCard);
        if (chosen.GlowImage is { } glow) CreateConfirmationGlow(glow);
    }

    bool HoldsNoCard(Node node) => !cardStates.Exists(state => state.Card.Node.IsWithin(node));

    void CaptureChrome(Node parent, Func<Node, bool> fades) =>
        chromeStates.AddRange(parent.Children.ToArray().Where(fades).Where(HoldsNoCard).Select(child => new GroupState(child)));

    void CreateConfirmationGlow(Graphic glow)
    {
        // The copy stands just after the glow under the same parent, and starts with no size or
        // opacity until its track begins.
        var copy = glow.Node.Clone(glow.Node.Parent);
        (copy.Name, copy.SiblingIndex, copy.LocalScale) = (glow.Node.Name + "_Confirmation", glow.Node.SiblingIndex + 1, Vector3.Zero);
        confirmationGlowImage = copy.Get<Graphic>()!;
        (confirmationGlowImage.Touchable, confirmationGlowImage.Color, confirmationGlowImage.Alpha) = (false, confirmationGlow, 0f);

        // A card's halo is hollow, and the flare outgrows the card.
        if (confirmationGlowImage is Plate flare) flare.Top = flare.Bottom = Color.White;
    }

    /// <summary>Makes a node fadeable and untouchable, and can undo that.</summary>
    sealed class GroupState
    {
        readonly OpacityGroup group;
        readonly bool created, interactable, blocksRaycasts;
        readonly float alpha;

        public GroupState(Node node)
        {
            // Has to be read before GetOrAdd, which would make the answer false every time.
            created = node.Get<OpacityGroup>() == null;
            group = node.GetOrAdd<OpacityGroup>();
            (alpha, interactable, blocksRaycasts) = (group.Alpha, group.Interactable, group.BlocksRaycasts);
            group.Interactable = group.BlocksRaycasts = false;
        }

        public void Fade(float share) => group.Alpha = alpha * (1f - share);

        public void Restore()
        {
            (group.Alpha, group.Interactable, group.BlocksRaycasts) = (alpha, interactable, blocksRaycasts);
            // A group that was on the node beforehand stays; one added for the animation goes.
            if (created && group.IsAlive()) group.DestroyNow();
        }
    }

    sealed class CardState
    {
        public readonly SelectionCard Card;
        public readonly int Distance;    // in cards from the chosen one, negative to its left
        public readonly Vector2 Position;
        public readonly Vector3 Scale;
        public readonly GroupState Group;

        public CardState(SelectionCard card, int distance)
        {
            // Called before position and scale are read, so that they are stored once the card has
            // been handed over.
            card.BeginExternalAnimation();
            Card = card;
            Distance = distance;
            Position = card.VisualRect.Position;
            Scale = card.VisualRect.Node.LocalScale;
            Group = new GroupState(card.VisualRect.Node);
        }

        public void Restore()
        {
            // A card destroyed during the animation has nothing to restore. For a live one,
            // control goes back last, after its values are in place.
            if (!Card.IsAlive()) return;
            (Card.VisualRect.Position, Card.VisualRect.Node.LocalScale) = (Position, Scale);
            Group.Restore();
            Card.EndExternalAnimation();
        }
    }
}
