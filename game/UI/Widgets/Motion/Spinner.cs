namespace Vantor.UI.Widgets;

/// <summary>Turns its node clockwise at a steady speed, also while the game is paused.</summary>
public sealed class Spinner : Component
{
    [Authored] float degreesPerSecond = 220f;

    float? changedSpeed;

    public float Speed { get => changedSpeed ?? degreesPerSecond; set => changedSpeed = value; }
    public float AuthoredSpeed => degreesPerSecond;

    public void ResetSpeed() => changedSpeed = null;

    protected override void OnFrame() =>
        Node.LocalRotation = (Node.LocalRotation * Turn.AboutForward(-Speed * Time.UnscaledFrame)).Normalized();
}
