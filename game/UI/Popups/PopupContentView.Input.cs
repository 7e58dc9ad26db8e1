/*
 * Runs the text field of a popup's content. Bind stores the request first and then calls
 * BindInput, which fills the field and connects its events to the request and to the popup's
 * callbacks. SetBusy hides and shows the field through OfferInput. With a preview font, each
 * change also goes through ClearStatus, which copies the typed text into the message label.
 */
namespace Vantor.UI.Popups;

public partial class PopupContentView
{
    const float SmallestPreview = 18f, LargestPreview = 64f;

    [Authored(Optional = true)] TextField inputField;
    [Authored(Optional = true)] Text inputPlaceholder;

    public TextField InputField => inputField;
    public Text InputPlaceholder => inputPlaceholder;
    public string InputValue => inputField?.Value ?? "";
    /// <summary>
    /// PopupService asks this of the template itself, before it makes a popup from it.
    /// </summary>
    public virtual bool SupportsInput => inputField != null;

    public bool FocusInput()
    {
        if (Request?.Input == null || inputField == null) return false;
        inputField.Focus();
        return true;
    }

    /// <returns>Whether it had it.</returns>
    public bool LetGoOfKeyboard()
    {
        if (inputField is not { IsFocused: true }) return false;
        inputField.Blur();
        return true;
    }

    /// <summary>
    /// Needs a field and a stored request; Bind sees to both. A request without an input definition
    /// leaves the field hidden and without handlers.
    /// </summary>
    void BindInput(Action submitDefault, Action inputChanged)
    {
        OfferInput(true);
        inputField.CharacterLimit = Request.Input?.CharacterLimit ?? 0;
        // Set before the handlers are attached, so the initial text reaches none of them.
        inputField.SetWithoutNotice(Request.Input?.InitialValue);
        inputField.ReadPasted = Request.Input?.ReadPasted;
        if (Request.Input is not { } input) return;
        inputField.Changed += _ => inputChanged?.Invoke();
        inputField.Changed += input.Changed;
        inputField.Submitted += _ => submitDefault?.Invoke();
        if (input.CharacterFilter != null || input.CharacterMap != null) inputField.Validate = (_, _, typed) => input.Accept(typed);
        inputPlaceholder?.Value = input.Placeholder;
        if (input.PreviewFont != null) BindPreview(input);
    }

    void BindPreview(PopupInputDefinition input)
    {
        (inputField.Label.Font, inputField.Label.RichText) = (input.PreviewFont, false);
        if (messageLabel != null)
        {
            (messageLabel.Font, messageLabel.RichText) = (input.PreviewFont, false);
            (messageLabel.AutoSize, messageLabel.MinimumSize, messageLabel.FontSize) = (true, SmallestPreview, LargestPreview);
        }
        inputField.Changed += text =>
        {
            // Filters the whole text again, and counts the limit after refused characters are
            // gone. With a limit of 3, a filter for letters and a map to capitals, "a1bcd" becomes
            // "ABC".
            IEnumerable<char> accepted = text.Select(input.Accept).Where(letter => letter != '\0');
            inputField.SetWithoutNotice(string.Concat(input.CharacterLimit > 0 ? accepted.Take(input.CharacterLimit) : accepted));
            ClearStatus();
        };
        ClearStatus();
    }

    void OfferInput(bool offered)
    {
        if (inputField != null) inputField.Node.Active = inputField.Interactable = offered && Request?.Input != null;
    }
}
