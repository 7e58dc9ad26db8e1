/*
 * Shows one figure of a conversation and moves it in, out and between speaking and listening. Show
 * picks the picture and, for a new speaker, has FitArt place it; Tick then advances slide, mood,
 * scale and tint, and Pose turns the first three into position, size and opacity. Setting Leaving
 * makes Tick run the slide back to 0, where Reset empties the slot. The sign of edge is the side:
 * negative is left.
 */
namespace Vantor.Story.Dialogue;

/// <summary>One side of a conversation. Its figure slides in from the edge, and steps back into shadow while it listens.</summary>
sealed class BodySlot(UiRect root, OpacityGroup group, Image image, float edge)
{
    const float EnterSeconds = 0.38f, ExitSeconds = 0.3f, EnterOvershoot = 1.6f;
    const float SlideTravel = 460f, ListenerStepBack = 56f;
    const float BoxWidth = 1080f, ArtFitWidth = 820f, ArtFitHeight = 1490f, ArtBottomY = 490f, StanceCentreGap = 10f;
    const float ListeningMood = 0.7f, ListeningScale = 0.965f, BumpScale = 1.07f;
    const float SeenShare = 0.6f;

    static readonly Color ActiveBodyTint = Color.White, MutedBodyTint = new(0.36f, 0.39f, 0.47f);
    static readonly Color SilhouetteTint = new(0.035f, 0.045f, 0.07f);

    /// <summary>
    /// Read once, at construction. Pose adds its offsets to this point and not to the current
    /// position, so they do not pile up from tick to tick.
    /// </summary>
    readonly Vector2 home = root.Position;
    float slide, mood, scale;
    bool silhouette;

    public CharacterDefinition? Shown { get; private set; }
    /// <summary>
    /// On the way in, opacity is slide / 0.6; on the way out it is slide itself. At a slide of 0.3
    /// the figure is half visible, so the turn sets slide to 0.5 and the opacity does not jump.
    /// </summary>
    public bool Leaving
    {
        get;
        set
        {
            // Whoever has only just come goes from as far as he is seen.
            if (value && !field) slide = Math.Min(slide / SeenShare, 1f);
            field = value;
        }
    }

    /// <summary>Another one at the same place.</summary>
    public BodySlot Copy()
    {
        Node copy = root.Node.Clone(root.Node.Parent);
        return new BodySlot(copy.Rect(), copy.Get<OpacityGroup>()!, copy.FindInChildren<Image>()!, edge);
    }

    /// <summary>
    /// For the same speaker only the picture changes, and only if the mood has one; slide, size and
    /// place stay.
    /// </summary>
    public void Show(CharacterDefinition speaker, string mood, string missingArtwork, bool asSilhouette)
    {
        var figure = Assets.Load<Sprite>(speaker.FigurePath(mood));
        if (Shown != speaker)
        {
            // Puts slide back to 0, so that a new speaker comes in from the edge.
            Reset();
            Shown = speaker;
            image.Sprite = figure ?? speaker.Portrait ?? Assets.Load<Sprite>(missingArtwork);
            if (asSilhouette) image.Tint = SilhouetteTint;
            if (image.Sprite != null) FitArt(speaker, isFigure: figure != null);
        }
        else if (figure != null) image.Sprite = figure;
        (Leaving, silhouette) = (false, asSilhouette);
        image.Enabled = image.Sprite != null;
        root.Node.SiblingIndex = root.Node.Parent!.ChildCount - 1;
    }

    public void Bump()
    {
        // Tick takes this back at 0.25 a second, so a speaker is at normal size again after 0.28
        // seconds.
        scale = BumpScale;
        Pose();
    }

    public void Reset()
    {
        Shown = null;
        Leaving = false;
        slide = 0f;
        mood = ListeningMood;
        scale = ListeningScale;
        (image.Sprite, image.Tint, image.Enabled) = (null, MutedBodyTint, false);
        Pose();
    }

    public void Tick(float dt, bool speaks)
    {
        if (Shown == null) return;
        slide = Maths.Clamp01(slide + (Leaving ? -dt / ExitSeconds : dt / EnterSeconds));
        if (Leaving && slide <= 0f)
        {
            Reset();
            return;
        }
        // Whoever is leaving dims like a listener, even if he still speaks.
        bool active = speaks && !Leaving;
        Color tint = silhouette ? SilhouetteTint : active ? ActiveBodyTint : MutedBodyTint;
        Color blended = Smooth.Towards(image.Tint, tint, 8f, dt);
        // The blend only draws nearer to its goal, so the last small rest, summed over the four
        // channels, is skipped.
        image.Tint = Vector4.Dot(Vector4.Abs(blended - tint), Vector4.One) < 0.004f ? tint : blended;
        mood = Maths.MoveTowards(mood, active ? 1f : ListeningMood, 4.5f * dt);
        scale = Maths.MoveTowards(scale, active ? 1f : ListeningScale, 0.25f * dt);
        Pose();
    }

    // The legs stay on their own half of the box, and as much of the figure as that allows stays in the picture. People face each other.
    void FitArt(CharacterDefinition speaker, bool isFigure)
    {
        // Stance and bounds are left and right ends as shares of the picture's width; fit is a
        // size factor and a lift. A portrait counts as full width, at factor 1 and without lift.
        var (stance, bounds, fit) = isFigure
            ? (speaker.DialogueStance, speaker.DialogueBounds, speaker.DialogueFit)
            : (Vector2.UnitY, Vector2.UnitY, Vector2.UnitX);
        bool isLeft = edge < 0f, turned = isLeft && !speaker.IsPlayer;    // all but the player are drawn facing left
        // Mirroring swaps the ends: a stance of 0.2 to 0.5 becomes 0.5 to 0.8.
        if (turned) (stance, bounds) = (new(1f - stance.Y, 1f - stance.X), new(1f - bounds.Y, 1f - bounds.X));
        float aspect = image.Sprite!.Size.Y > 0f ? image.Sprite.Aspect : 1f;
        float height = Math.Min(ArtFitWidth / aspect, ArtFitHeight) * Math.Max(fit.X, 0.5f), width = aspect * height;
        float halfStance = (stance.Y - stance.X) / 2f * width, centre = (stance.X + stance.Y) / 2f;

        float reach = Math.Max((isLeft ? centre - bounds.X : bounds.Y - centre) * width, BoxWidth / 4f);
        // Reach is how far in from the edge the middle of the stance stands. With a half stance of
        // 100 it is at most 430, so the inner foot ends at 530, 10 short of the centre; the outer
        // minimum keeps the other foot inside the box.
        reach = Math.Max(Math.Min(reach, BoxWidth / 2f - StanceCentreGap - halfStance), halfStance);
        float offset = reach - (isLeft ? centre : 1f - centre) * width;
        image.Rect.Size = new Vector2(width, height);
        // The scale of -1 below flips a turned picture to the other side of its origin, so it is
        // moved by its own width.
        image.Rect.Position = new Vector2(-edge * offset + (turned ? width : 0f), ArtBottomY - Math.Max(fit.Y, 0f) - home.Y);
        image.Node.LocalScale = new Vector3(turned ? -1f : 1f, 1f, 1f);
    }

    void Pose()
    {
        // OutBack runs past 1 before it settles, so push dips below 0 and the figure swings a
        // little beyond its place.
        float push = Leaving ? Easing.InCubic(1f - slide) : 1f - Easing.OutBack(slide, EnterOvershoot);
        float stepBack = Maths.InverseLerp(1f, ListeningMood, mood);
        group.Alpha = Leaving ? slide : slide / SeenShare;
        root.Position = home + Vector2.UnitX * ((push * SlideTravel + stepBack * ListenerStepBack) * edge);
        root.Node.LocalScale = new Vector3(scale, scale, 1f);
    }
}
