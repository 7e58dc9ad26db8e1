namespace Vantor.UI.Widgets;

/// <summary>One colour to tap, with a ring while it is picked, a lock above the player's level and a tick while it is on the car.</summary>
public sealed class ColourCell : Component
{
    [Authored] Graphic fill, ring;
    [Authored(Optional = true)] Node gate, lockSign, onCar;
    [Authored(Optional = true)] Text gateLabel;

    public UiRect Rect => Node.Rect();
    public Graphic Ring => ring;

    public static ColourCell Create(Template template, Node parent, string name, Action? tapped)
    {
        var cell = template.Instantiate<ColourCell>(parent);
        cell.Node.Name = name;
        if (tapped != null) cell.Node.Get<Button>().BindWithSound(tapped);
        return cell;
    }

    public void Paint(Color color, Color lockedColor, int requiredLevel, bool isOnCar = false)
    {
        bool locked = !ContentLocks.IsUnlocked(requiredLevel);
        fill.Color = locked ? lockedColor : color;
        gate?.Active = locked;
        onCar?.Active = isOnCar;
        lockSign?.Active = !isOnCar;    // the tick needs its room
        if (locked) gateLabel?.Value = ContentLocks.Label(requiredLevel);
    }
}
