using System.Reflection;

namespace Vantor.Engine.UI;

/// <summary>Tells its listeners when it is tapped.</summary>
public class Button : Control, IClickHandler
{
    [Authored(Optional = true)] Component? clickTarget;
    [Authored] string clickMethod = "";

    public event Action? Clicked;

    /// <summary>It was tapped while it is not interactable itself, though all above it may be used.</summary>
    public event Action? Refused;

    /// <summary>Does what a tap does.</summary>
    public void Click()
    {
        if (!IsUsable) return;
        if (clickTarget.IsAlive()) FindMethod(clickTarget, clickMethod)?.CreateDelegate<Action>(clickTarget).Raise();
        Clicked.Raise();
    }

    public void RemoveAllListeners() => Clicked = Refused = null;

    void IClickHandler.OnClick(PointerEvent pointer)
    {
        if (IsRunning && !Interactable && OpacityGroup.AllowsUse(Node)) Refused.Raise();
        else Click();
    }

    /// <summary>Makes taps call a public method of a component on that node, in a way that survives cloning.</summary>
    internal bool TryWire(Node node, string method)
    {
        foreach (var component in node.Components)
        {
            if (FindMethod(component, method) == null) continue;
            (clickTarget, clickMethod) = (component, method);
            return true;
        }
        return false;
    }

    static MethodInfo? FindMethod(Component target, string name) =>
        target.GetType().GetMethod(name, BindingFlags.Instance | BindingFlags.Public, []) is { } method && method.ReturnType == typeof(void)
            ? method
            : null;
}
