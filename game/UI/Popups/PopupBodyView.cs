using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Popups;

/// <summary>The frame of one popup: a backdrop, a panel that fits its content, and a row of buttons.</summary>
public sealed partial class PopupBodyView : Component
{
    /// <summary>The second press of a double click on what opened the popup must not answer it.</summary>
    const float DeafSeconds = 0.25f;

    /// <summary>
    /// Whoever pressed on through a talk that lay over it, or did something else when it opened, needs a moment to see that there is a question.
    /// </summary>
    const float SurpriseSeconds = 0.6f;

    /// <summary>Most answers come before anybody could read that he has to wait, and then nothing flashes up.</summary>
    const float UnsaidSeconds = 0.3f;

    [Authored] OpacityGroup canvasGroup, shade, face;
    [Authored] UiRect panel, contentSlot;
    [Authored(Optional = true)] Button backdropCatcher;

    // Only a popup that stands alone wears the corner marks.
    [Authored(Optional = true)] Node brackets;
    [Authored(Optional = true)] Node crest;
    [Authored(Optional = true)] Image crestSign;
    [Authored] float fadeDuration = 0.14f, openingScale = 0.94f;

    readonly List<Graphic> hits = [];
    Routine motion, busy;
    PopupRequest request;
    Action<int> buttonClicked;
    Action backdropClicked;
    float shownAt = float.NegativeInfinity, listensFrom;
    PopupBodyView? successor;
    bool hidden, isWiped, lentKeyboard, waitsForShade;

    public PopupContentView Content { get; private set; }
    public UiRect ContentSlot => contentSlot;
    public UiRect Panel => panel;
    public bool SupportsInput => Content is { SupportsInput: true };
    public string InputValue => Content?.InputValue ?? "";
    public bool IsMoving => motion is { IsDone: false } || Time.UnscaledNow < listensFrom;

    /// <summary>A slow double click on what opened it may still be under way.</summary>
    public bool IsNew => Time.UnscaledNow - shownAt < Pointers.DoubleClickSeconds;

    public void AttachContent(PopupContentView value)
    {
        ArgumentNullException.ThrowIfNull(value);
        if (Content != null) throw new InvalidOperationException(Node.Name + " already has popup content attached.");
        if (contentSlot == null) throw new InvalidOperationException(Node.Name + " has no authored ContentSlot.");
        if (value.Node.Parent != contentSlot.Node)
            throw new ArgumentException("Popup content must be instantiated directly inside ContentSlot.", nameof(value));
        Content = value;
        panel.Size = value.PreferredPanelSize;
    }

    public void Bind(PopupRequest request, Action<int> buttonClicked, Action backdropClicked, Action inputChanged)
    {
        if (Content == null) throw new InvalidOperationException(Node.Name + " has no popup content attached.");
        (this.request, this.buttonClicked, this.backdropClicked) = (request, buttonClicked, backdropClicked);
        backdropCatcher?.RemoveAllListeners();
        backdropCatcher?.Clicked += PressBackdrop;
        BuildButtons();
        Content.Bind(request, SubmitField, inputChanged);
        ApplyRowBand();
        string? sign = request.Anchor != null ? null : request.Sign ?? PlainSign(request);
        crest?.Active = sign != null;
        if (sign != null) crestSign?.ShowSprite(Assets.Load<Sprite>(sign));
    }

    public void SetNonModal(bool nonModal)
    {
        backdropCatcher?.Node.Active = !nonModal;
        brackets?.Active = !nonModal;
    }

    /// <summary>Nothing lies over its middle, as a talk or a wipe does.</summary>
    public bool IsInSight
    {
        get
        {
            Canvases.Raycast(panel.ScreenRect.Center, hits);
            return hits is [var top, ..] && top.Node.IsWithin(Node);
        }
    }

    public bool ContainsScreenPoint(Vector2 pixel) => PopupService.ContainsScreenPoint(panel, pixel);

    public void SetCovered(bool covered)
    {
        // A tap beside the menu above it must not reach what lies behind both.
        (canvasGroup.Interactable, canvasGroup.BlocksRaycasts) = (!covered, true);
        if (covered) Content.LetGoOfKeyboard();
        else FocusPrimaryControl();
    }

    /// <summary>It takes no more presses, and lets none through.</summary>
    public void SetClosing()
    {
        StopRoutine(busy);
        (canvasGroup.Interactable, canvasGroup.BlocksRaycasts) = (false, true);
        Content.LetGoOfKeyboard();
    }

    public void SetBusy(bool value, string message)
    {
        StopRoutine(busy);
        if (value) busy = StartRoutine(ShowWaiting(message));
        else
        {
            Content.SetBusy(false, message);
            OfferButtons(true);
        }
    }

    public void SetError(string message)
    {
        StopRoutine(busy);
        Content.SetError(message);
        OfferButtons(true);
        FocusPrimaryControl();
    }

    public void ClearStatus() => Content.ClearStatus();

    public void FocusPrimaryControl()
    {
        if (!Content.FocusInput()) DefaultButton?.Select();
    }

    public void PlayIn()
    {
        StopRoutine(motion);
        Node.Active = true;
        shownAt = Time.UnscaledNow;
        bool isAskedFor = request.Anchor != null || Input.WasPointerReleased || Input.WasAnythingPressed;
        listensFrom = shownAt + (isAskedFor ? DeafSeconds : SurpriseSeconds);
        motion = StartRoutine(Open());
    }

    /// <summary>While the next popup opens in this one's place, what lies behind them stays as dark as it is.</summary>
    public void KeepShadeFor(PopupBodyView next)
    {
        if (next.shownAt < Time.UnscaledNow || request.Anchor != null || next.request.Anchor != null) return;
        (successor, next.waitsForShade, next.shade.Alpha) = (next, true, 0f);
    }

    public void PlayOut(Action completed)
    {
        StopRoutine(motion);
        if (Node.IsActiveInTree) motion = StartRoutine(Close(completed));
        else completed();
    }

    static string? PlainSign(PopupRequest request) =>
        request.ContentPrefab != null ? null
        : request.Buttons.Any(button => button.Style == PopupButtonStyle.Danger) ? "UI/Signs/warning"
        : request.Input != null ? "UI/Signs/pen"
        : "UI/Icons/info";

    protected override void OnDisable()
    {
        if (successor.OrNull() is not { } next) return;
        next.waitsForShade = false;
        next.shade.Alpha = next.face.Alpha;
    }

    // Whatever lies over it has the keyboard meanwhile.
    protected override void OnFrame()
    {
        bool wasHidden = hidden;
        hidden = canvasGroup.Interactable && !IsInSight;
        if (hidden)
        {
            lentKeyboard |= Content.LetGoOfKeyboard();
            isWiped = MenuNavigator.Instance is { Host.AnyCoverShown: true };
        }
        else if (wasHidden)
        {
            // Nobody presses on through a wipe, and its last third shows the popup already.
            listensFrom = Time.UnscaledNow + (isWiped ? DeafSeconds : SurpriseSeconds);
            if (lentKeyboard) FocusPrimaryControl();
            lentKeyboard = false;
        }
    }

    IEnumerator ShowWaiting(string message)
    {
        yield return Wait.RealSeconds(UnsaidSeconds);
        Content.SetBusy(true, message);
        OfferButtons(false);
    }

    IEnumerator Open()
    {
        yield return MenuMotion.Over(fadeDuration, ShowOpened);
        FocusPrimaryControl();
    }

    IEnumerator Close(Action completed)
    {
        yield return MenuMotion.Over(fadeDuration, t => ShowOpened(1f - t));
        completed();
    }

    void ShowOpened(float share)
    {
        face.Alpha = MenuMotion.Ease(share);
        if (successor == null) shade.Alpha = waitsForShade ? 0f : face.Alpha;
        panel.Node.LocalScale = new Vector3(Maths.Lerp(openingScale, 1f, face.Alpha));
    }
}
