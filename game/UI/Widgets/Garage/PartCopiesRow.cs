namespace Vantor.UI.Widgets;

/// <summary>A car that wears a copy of a part, and the button that takes it off.</summary>
public sealed class PartCopiesRow : Component
{
    [Authored] Text carLabel;
    [Authored] Button takeButton;

    Action take;

    public void Bind(string carName, Action onTake)
    {
        (carLabel.Value, take) = (carName ?? "", onTake);
        takeButton.BindWithSound(OnTake);
    }

    void OnTake() => take?.Invoke();
}
