namespace Vantor.Save;

/// <summary>A popup about the save that the player cannot dismiss. Each button closes it, and the first is the default.</summary>
public sealed record SaveNotice(string Title, string Message, params SaveNotice.Choice[] Buttons)
{
    /// <summary>One button.</summary>
    public sealed record Choice(string Label, Action Choose);
}
