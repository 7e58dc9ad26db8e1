/*
 * Presents one reward at a time and keeps the others in a queue. Enqueue presents at once if the
 * screen is free; Present fills in picture, words and light and starts the reveal, and OnFrame
 * brings in a rendered car when it is ready. A press on continue runs Dismiss, then HandOff hides
 * the node, calls back and presents the next in the queue. The node's active state marks the
 * screen as busy, and handingOff does so while the callback runs.
 */
using Vantor.Audio;
using Vantor.Car.Preview;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Rewards;

/// <summary>The overlay that presents one reward until it is tapped away. Rewards that come meanwhile wait their turn.</summary>
public sealed class RewardPopupScreenView : RewardOverlay<RewardPopupScreenView>
{
    const float CarFadeSeconds = 0.15f, DismissedScale = 0.96f, RayWhiteness = 0.15f, RingWhiteness = 0.45f, CouponRaysY = 80f, RaysY = 40f;

    [Authored] Canvas screenCanvas;
    [Authored] OpacityGroup canvasGroup;
    [Authored] UiRect presentation, iconBox;
    [Authored] RawImage rewardIcon;
    [Authored] Text nameLabel, amountLabel;
    [Authored] ArcadeText heroTitle;
    [Authored] UiSoftRays softRays;
    [Authored] Graphic backdrop, stripes;
    [Authored] Node platform;
    [Authored] CouponTicketView couponTicket;
    [Authored] float revealSeconds = 0.28f, minimumReadSeconds = 0.35f, dismissSeconds = 0.16f, revealStartScale = 0.88f;

    // A car that turns needs room on all sides.
    static readonly Vector2 CarBox = new(1200f, 850f);

    // The ground of a reward that has no colour of its own.
    [Authored] Color plainColor = new(0.31f, 0.84f, 0.66f);

    readonly Queue<QueuedReward> queue = [];
    Action? dismissed;
    Routine transition;
    CarTurntable? turntable;
    Color amountColor;
    Vector2 plainBox;
    float shownAt;
    bool dismissing, handingOff;

    public bool Visible => Node.Active;
    public int PendingCount => queue.Count;

    /// <summary>Where coins set out from when the reward has gone.</summary>
    public UiRect CurrencyOrigin => iconBox;

    /// <summary>
    /// True means that the reward was accepted, though it may still have to wait. On false,
    /// onDismissed is dropped.
    /// </summary>
    public bool Enqueue(RewardPopupRequest request, Action? onDismissed)
    {
        if (!request.IsValid) return false;
        Bind();
        if (Instance != this) return false;

        // The node is hidden during a callback, so handingOff has to count as busy too. If A's
        // callback shows C while B waits, the order stays A, B, C.
        if (Visible || handingOff) queue.Enqueue(new(request, onDismissed));
        else Present(request, onDismissed);
        return true;
    }

    /// <summary>Drops what shows and what waits, and calls nobody back.</summary>
    public override void HideImmediate()
    {
        StopRoutine(transition);
        queue.Clear();
        (dismissed, dismissing) = (null, false);
        Node.Active = false;
    }

    public override void OnContinuePressed()
    {
        // A reward stays for at least minimumReadSeconds, and a press before that is dropped, not
        // remembered.
        if (!Visible || dismissing || Time.UnscaledNow - shownAt < minimumReadSeconds) return;
        (dismissing, ContinueButton.Interactable) = (true, false);
        UIAudio.Play(UICue.Confirm);
        StopRoutine(transition);
        transition = StartRoutine(Dismiss());
    }

    /// <summary>
    /// Kept here because ShowWords and ShowPicture overwrite both.
    /// </summary>
    protected override void OnCreate() => (amountColor, plainBox) = (amountLabel.Color, iconBox.Size);

    protected override void OnFrame()
    {
        if (RewardOverlays.ContinuePressed) OnContinuePressed();
        if (rewardIcon.Picture is { } picture) rewardIcon.Picture = PartPictures.Enlarged(picture);
        // Until the turntable has a picture, the icon of a car reward stays empty.
        if (turntable.OrNull()?.Picture is not { } car) return;
        if (rewardIcon.Picture != car)
        {
            FitIcon(car, RewardPopupRequest.WholePicture);
            rewardIcon.Alpha = 0f;
        }
        // Fades in from the alpha 0 set at the swap: a frame of 0.03 s adds 0.2, so the car is
        // solid after 0.15 s.
        float seen = rewardIcon.Alpha + Time.UnscaledFrame / CarFadeSeconds;
        rewardIcon.Tint = Color.Lerp(Color.Black, Color.White, turntable!.Light).WithAlpha(MathF.Min(seen, 1f));
    }

    protected override void OnEnable() => ContextualTutorialService.Hold();

    protected override void OnDisable()
    {
        // The icon lets go of the picture before the turntable that supplies it is destroyed.
        rewardIcon.Picture = null;
        turntable.OrNull()?.Node.Destroy();
        turntable = null;
        ContextualTutorialService.Release();
    }

    /// <summary>
    /// Replaces dismissed without calling it, so the screen must be free: Enqueue checks for that,
    /// and HandOff has taken the callback out before it comes here.
    /// </summary>
    void Present(RewardPopupRequest request, Action? onDismissed)
    {
        (dismissed, dismissing, shownAt) = (onDismissed, false, Time.UnscaledNow);
        Node.Active = ContinueButton.Interactable = true;
        ShowPicture(request);
        ShowWords(request);
        ShowLight(request);
        UIAudio.Play(UICue.RewardReveal);
        transition = StartRoutine(MenuMotion.Over(revealSeconds, Reveal));
    }

    void ShowPicture(RewardPopupRequest request)
    {
        (iconBox.Size, rewardIcon.Tint) = (request.Photo.IsValid ? CarBox : plainBox, Color.White);
        couponTicket.Node.Active = request.IsCoupon;
        if (request.IsCoupon) couponTicket.Bind(request.CouponCategory, CouponWallet.GetCount(request.CouponCategory));
        // A car reward starts with no picture, even if the request has a texture; OnFrame puts the
        // rendered car in.
        FitIcon(request.Photo.IsValid ? null : request.Texture, request.Uv);
        // The box is multiplied by the canvas scale, so the render size follows the size on
        // screen.
        if (request.Photo.IsValid)
            turntable = CarTurntable.Unveil(request.Photo, Int2.Round(CarBox * screenCanvas.Scale), request.IsOwnCar);
    }

    void FitIcon(Texture? texture, Rect uv)
    {
        (rewardIcon.Picture, rewardIcon.UvRect, rewardIcon.Enabled) = (texture, uv, texture != null);
        RewardOverlays.FitPicture(rewardIcon, iconBox);
    }

    void ShowWords(RewardPopupRequest request)
    {
        string amount = request.IsCoupon
            ? LocalizationService.Format(LocKey.UiCouponsStored, "×{count} STORED", new { count = request.Amount })
            : "x" + LocaleFormatting.Integer(request.Amount);
        (amountLabel.Value, amountLabel.Color) =
            string.IsNullOrEmpty(request.Caption) ? (amount, amountColor) : (request.Caption, request.CaptionColor);
        nameLabel.Value = request.Name ?? "";

        // What has a name is announced in the large letters of the titles.
        bool announced = request.Name != null && !request.IsCoupon;
        (heroTitle.Node.Active, amountLabel.Node.Active) = (announced, !announced);
        // The hidden amountLabel already holds the caption or the amount, such as +500, and serves
        // as the source here.
        if (announced) heroTitle.Text = amountLabel.Value.ToUpperInvariant();
    }

    void ShowLight(RewardPopupRequest request)
    {
        softRays.Rect.Position = new Vector2(0f, request.IsCoupon ? CouponRaysY : RaysY);
        // A glow channel of 0.2 becomes 0.32 in the rays and 0.56 in the rings below.
        softRays.Show(Color.Lerp(request.GlowColor, Color.White, RayWhiteness).WithAlpha(1f));
        platform.Active = request.Photo.IsValid;
        foreach (ArcBar ring in platform.FindAllInChildren<ArcBar>()) ring.Tint = Color.Lerp(request.GlowColor, Color.White, RingWhiteness).WithAlpha(1f);
        // A request without a glow colour carries white, so white stands for none here.
        backdrop.Tint = stripes.Tint = request.GlowColor == Color.White ? plainColor : request.GlowColor.WithAlpha(1f);
    }

    void Reveal(float t) => Pose(Easing.OutCubic(t), Maths.Lerp(revealStartScale, 1f, Easing.OutCubic(t)));

    /// <summary>
    /// CoversScreen is true at full alpha and drops with the fade of a dismissal, when what lies
    /// behind shows through.
    /// </summary>
    void Pose(float alpha, float scale)
    {
        (canvasGroup.Alpha, screenCanvas.CoversScreen) = (alpha, alpha >= 1f);
        presentation.Node.SetFlatScale(scale);
    }

    IEnumerator Dismiss()
    {
        // Starts from the pose of the moment, so a reveal that was cut short does not jump.
        float alpha = canvasGroup.Alpha, scale = presentation.Node.LocalScale.X;
        yield return MenuMotion.Over(dismissSeconds,
            t => Pose(alpha * (1f - MenuMotion.Ease(t)), Maths.Lerp(scale, DismissedScale, MenuMotion.Ease(t))));
        HandOff();
    }

    /// <summary>
    /// The callback is taken out and the node hidden before the call, so the caller finds the popup
    /// gone. The next reward comes after the callback has returned.
    /// </summary>
    void HandOff()
    {
        (Action? callback, dismissed) = (dismissed, null);
        (Node.Active, handingOff) = (false, true);
        callback.Raise();
        handingOff = false;
        if (queue.TryDequeue(out QueuedReward next)) Present(next.Request, next.Dismissed);
    }

    readonly record struct QueuedReward(RewardPopupRequest Request, Action? Dismissed);
}
