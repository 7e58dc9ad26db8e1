namespace Vantor.Engine.UI;

/// <summary>A control that has a use for arrows, such as a row of cards. The <see cref="KeyCursor"/> stops on it as a whole.</summary>
public interface IArrowHandler
{
    /// <summary>The part that is framed, and tapped.</summary>
    UiRect CursorRect { get; }

    /// <param name="way">One step: right and up are positive.</param>
    /// <returns>False to let the cursor move on.</returns>
    bool OnArrow(Vector2 way);
}
