namespace Vantor.UI.Popups;

/// <summary>What fills a popup's panel: title, message and perhaps a text field. Contents of their own derive from it.</summary>
public partial class PopupContentView : Component, IClickHandler
{
    static readonly Color BusyColor = new(0.48f, 0.7f, 1f), ErrorColor = new(1f, 0.34f, 0.2f);

    [Authored(Optional = true)] Text titleLabel, messageLabel;
    [Authored] Vector2 preferredPanelSize = new(900f, 620f);

    // With both of these the request's buttons are built here and not in the body's row.
    [Authored(Optional = true)] UiRect buttonsRoot;
    [Authored(Optional = true)] Template buttonPrefab;

    Color authoredMessageColor = Color.White;

    public PopupRequest Request { get; private set; }
    public Text MessageLabel => messageLabel;
    public UiRect ButtonsRoot => buttonsRoot;
    public Template ButtonPrefab => buttonPrefab;
    public bool OwnsButtons => buttonsRoot != null && buttonPrefab != null;
    public virtual Vector2 PreferredPanelSize => preferredPanelSize;

    /// <summary>Its panel is on the way to another height.</summary>
    public virtual bool Grows => false;

    public void Bind(PopupRequest request, Action submitDefault, Action inputChanged)
    {
        Request = request;
        authoredMessageColor = messageLabel?.Color ?? Color.White;
        ShowUnlessBlank(titleLabel, request.Title.ToUpperInvariant());
        SetMessage(request.Message, authoredMessageColor);
        if (inputField != null) BindInput(submitDefault, inputChanged);
        OnBound();
    }

    public void SetMessage(string message, Color color)
    {
        ShowUnlessBlank(messageLabel, message);
        messageLabel?.Color = color;
    }

    public void SetBusy(bool busy, string message)
    {
        OfferInput(!busy);
        if (string.IsNullOrWhiteSpace(message)) ClearStatus();
        else SetMessage(message, BusyColor);
    }

    public void SetError(string message)
    {
        SetBusy(false, "");
        if (!string.IsNullOrWhiteSpace(message)) SetMessage(message, ErrorColor);
    }

    public void ClearStatus()
    {
        if (messageLabel == null || Request == null) return;
        SetMessage(Request.Message, authoredMessageColor);
        if (Request.Input?.PreviewFont != null) messageLabel.Value = string.IsNullOrWhiteSpace(InputValue) ? "Preview" : InputValue;
    }

    /// <summary>To be called after <see cref="PreferredPanelSize"/> has changed.</summary>
    public void RequestRefit() => Node.FindInParents<PopupBodyView>()?.Refit();

    /// <summary>The place to fill itself from the request's payload.</summary>
    protected virtual void OnBound() { }

    static void ShowUnlessBlank(Text label, string text)
    {
        if (label != null) (label.Value, label.Node.Active) = (text ?? "", !string.IsNullOrWhiteSpace(text));
    }
}
