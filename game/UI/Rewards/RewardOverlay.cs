using Vantor.UI.Framework;

namespace Vantor.UI.Rewards;

/// <summary>A celebration above every screen, of which there is one of each kind, and which a tap leads on.</summary>
public abstract class RewardOverlay<T> : Component where T : RewardOverlay<T>
{
    [Authored] Button continueButton;

    public static T? Instance { get => field.OrNull(); private set; }

    protected Button ContinueButton => continueButton;
    protected bool Bound { get; private set; }

    public void Bind()
    {
        if (Bound) return;
        if (Instance != null)
        {
            Log.Error($"[{typeof(T).Name}] More than one is active.");
            return;
        }

        (Instance, Bound) = ((T)this, true);
        ScreenBehaviour.BindButton(continueButton, OnContinuePressed);
        HideImmediate();
    }

    public void Unbind()
    {
        if (!Bound) return;
        ScreenBehaviour.UnbindButton(continueButton, OnContinuePressed);
        HideImmediate();
        (Instance, Bound) = (null, false);
    }

    /// <summary>Drops what shows and what waits.</summary>
    public abstract void HideImmediate();

    public abstract void OnContinuePressed();
}
